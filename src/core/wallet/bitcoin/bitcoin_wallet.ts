/*
 * Fits the shared UTXO wallet to Bitcoin. It quotes fees from the server, holds payments to a
 * lowest fee rate, keeps the wallet's state in a BitcoinDatabase and finds the script type of a
 * phrase by probing. The base class gets bitcoinChain for the rest and supplies the link, the sync
 * and the account opener that the methods here use.
 */
import type { Databases } from '#/platform/databases/databases';
import { WalletClosedException, WalletException } from '../../error/exceptions';
import { InsufficientFundsException } from '../../error/transaction_errors';
import type { KeyFileLocation } from '../../keystore/key_file';
import { AppLogger } from '../../utils/logger';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { PendingTransaction } from '../pending_transaction';
import type { UtxoOrder } from '../utxo/build_send';
import type { UtxoStateStore } from '../utxo/utxo_state_store';
import { type PathChoice, UtxoWallet, type UtxoWalletServices } from '../utxo/utxo_wallet';
import { bitcoinChain } from './bitcoin_chain';
import { BitcoinDatabase } from './bitcoin_database';
import type { BitcoinScriptType } from './bitcoin_script_type';
import { discoverScriptType } from './discover_script_type';
import { sanitizedFeeTiers } from './sanitized_fee_tiers';

/** In blocks: how long a payment may wait for each speed. */
const targets = { slow: 24, normal: 6, fast: 2 };

/** Nobody was ever asked for more, in satoshis for each byte. */
const highestQuote = 5_000;

export interface BitcoinWalletServices extends UtxoWalletServices {
  readonly databases: Databases;
}

export class BitcoinWallet extends UtxoWallet<BitcoinScriptType> {
  readonly #databases: Databases;

  constructor(file: KeyFileLocation, services: BitcoinWalletServices) {
    super(file, services, bitcoinChain);
    this.#databases = services.databases;
  }

  /** Never rejects. */
  async estimateFeeRates(): Promise<FeeRateEstimates> {
    try {
      if (this.isClosed) {
        throw new WalletClosedException('Bitcoin wallet closed'); // Nobody would end the connection.
      }
      const { server } = this.link;
      // Comes before the quotes, so that a server that fails the check has no say in the fees; the
      // default applies instead.
      await server.verifyChain();
      const rates = await server.feeRates([targets.slow, targets.normal, targets.fast]);
      // A rate beyond the limit becomes 0, which sanitizedFeeTiers takes for unknown. Quotes of 3,
      // 8 and 5,001 thus end as 3, 8 and 8. The rates come in the order of the targets asked for.
      const [slow = 0, normal = 0, fast = 0] = rates.map((rate) => (rate > highestQuote ? 0 : rate));
      AppLogger.d(`BitcoinWallet: raw fee quotes sat/vB slow=${slow} normal=${normal} fast=${fast}`);
      return sanitizedFeeTiers(new FeeRateEstimates({ slow, normal, fast }));
    } catch (error) {
      AppLogger.w(`BitcoinWallet: fee estimation failed, using default: ${error}`);
      return new FeeRateEstimates({ slow: 4, normal: 4, fast: 4 });
    }
  }

  protected override async build(order: UtxoOrder): Promise<PendingTransaction> {
    try {
      // Raises a rate below 1 to 1, in a copy of the order. The await keeps a rejection inside
      // this try, where it can be reworded.
      return await super.build({ ...order, feeRate: Math.max(order.feeRate, 1) });
    } catch (error) {
      // Keeps the exception's type, so callers can still tell a lack of funds; other errors pass
      // through as they are.
      throw error instanceof InsufficientFundsException
        ? new InsufficientFundsException(
            `Insufficient funds for this amount plus the network fee (${error.message})`,
          )
        : error;
    }
  }

  protected async openStore(): Promise<UtxoStateStore> {
    try {
      // Awaited here so that a failed open reaches the catch and becomes a WalletException.
      return await BitcoinDatabase.open(this.#databases, this.file.path);
    } catch (error) {
      AppLogger.e(`Bitcoin wallet build failed: ${error}`);
      throw new WalletException(`Could not open the Bitcoin wallet: ${error}`);
    }
  }

  protected findPath(mnemonic: string, passphrase: string): Promise<PathChoice<BitcoinScriptType>> {
    return discoverScriptType(async (path) => {
      // Remembered before the probe connects, to tell afterwards whether the node has changed
      // meanwhile.
      const { nodeUrl } = this.sync;
      const server = this.connect();
      try {
        // Without the await, the finally block would close the connection while the probe still
        // runs.
        return await this.opener.probe(server, { mnemonic, passphrase, path });
      } catch (error) {
        // The script types are probed at the same time and may fail on the same server. The first
        // to fail moves on to another node; the others then see a different address and don't skip
        // that one too.
        if (this.sync.nodeUrl === nodeUrl) {
          await this.sync.failOver({ runsPass: false }); // The second try goes to another server, if there is one.
        }
        // The error must go on, since it is what makes discoverScriptType try again, over a new
        // connection.
        throw error;
      } finally {
        server.close();
      }
    });
  }
}
