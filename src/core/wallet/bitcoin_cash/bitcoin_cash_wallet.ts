import type { KeyFileLocation } from '../../keystore/key_file';
import { ElectrumRpcException } from '../../network/electrum/electrum_exceptions';
import { AppLogger } from '../../utils/logger';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { PendingTransaction } from '../pending_transaction';
import type { UtxoOrder } from '../utxo/build_send';
import type { UtxoServer } from '../utxo/utxo_server';
import { UtxoServerException } from '../utxo/utxo_server_errors';
import type { UtxoStateStore } from '../utxo/utxo_state_store';
import { type PathChoice, UtxoWallet, type UtxoWalletServices } from '../utxo/utxo_wallet';
import { bitcoinCashChain } from './bitcoin_cash_chain';
import type { BitcoinCashPath } from './bitcoin_cash_path';
import { BitcoinCashStateStore } from './bitcoin_cash_state_store';
import { findBitcoinCashPath } from './find_bitcoin_cash_path';

/** What servers ask for is followed this far, in satoshis for each byte. */
const highestFeeRate = 5;

/** The chain has room, so its wallets pay what servers ask for, and nobody chooses a speed. */
export class BitcoinCashWallet extends UtxoWallet<BitcoinCashPath> {
  #feeRate = 1;

  constructor(file: KeyFileLocation, services: UtxoWalletServices) {
    super(file, services, bitcoinCashChain);
  }

  async estimateFeeRates(): Promise<FeeRateEstimates> {
    const rate = this.#feeRate;
    return new FeeRateEstimates({ slow: rate, normal: rate, fast: rate });
  }

  protected override build(order: UtxoOrder): Promise<PendingTransaction> {
    return super.build({ ...order, feeRate: this.#feeRate });
  }

  protected override async greet(server: UtxoServer): Promise<void> {
    try {
      this.#feeRate = Math.min(Math.max(await server.relayFee(), 1), highestFeeRate);
    } catch (error) {
      if (!(error instanceof ElectrumRpcException || error instanceof UtxoServerException)) {
        throw error;
      }
      AppLogger.w(`Bitcoin Cash relay fee unknown: ${error}`);
      this.#feeRate = 1;
    }
  }

  protected async openStore(): Promise<UtxoStateStore> {
    return new BitcoinCashStateStore(this.services.files, this.file.path);
  }

  protected findPath(mnemonic: string, passphrase: string): Promise<PathChoice<BitcoinCashPath>> {
    return findBitcoinCashPath({
      connect: () => this.connect(),
      nodeUrl: () => this.sync.nodeUrl,
      leaveNode: () => this.leaveNode(),
      probe: (server, path) => this.opener.probe(server, { mnemonic, passphrase, path }),
    });
  }
}
