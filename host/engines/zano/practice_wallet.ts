import { zanoAssetId } from '#/core/assets/zano_asset_id';
import type { BroadcastAnswer } from '#/platform/engines/broadcast_answer';
import type { ZanoTransactionState, ZanoTransactionStates } from '#/platform/engines/zano_calls';
import { EngineRefusal } from '../engine_refusal';
import { ChainScan } from './chain_scan';
import { coinsOf, type OwnedCoin } from './coins_of';
import { KeptTransactions } from './kept_transactions';
import type { Ledger } from './ledger';
import type { PracticeSettings } from './practice_settings';
import { readSignedTransaction, type SignedTransaction, signTransaction } from './signed_transaction';
import { type Spending, spendCoins } from './spend_coins';
import type { Amount, Transaction, TransactionRequest } from './transaction';
import type { WalletContent, WalletFile } from './wallet_file';
import { type WalletKeys, walletKeysOf } from './wallet_keys';

/** What a wallet knows of the ledger: what its scan has passed. */
export interface WalletView {
  readonly chainHeight: number;
  /** The oldest first. */
  readonly transactions: readonly Transaction[];
  readonly coins: readonly OwnedCoin[];
}

interface Payment extends Omit<TransactionRequest, 'inputs' | 'payer'> {
  readonly fee: bigint;
  /** Goes in and never comes out. */
  readonly burned?: readonly Amount[];
}

/** The wallet that is open in an engine. */
export class PracticeWallet {
  readonly keys: WalletKeys;
  readonly scan: ChainScan;
  readonly #file: WalletFile;
  readonly #ledger: Ledger;
  readonly #settings: () => PracticeSettings;
  readonly #kept: KeptTransactions;
  #assets: readonly string[];

  constructor(content: WalletContent, file: WalletFile, ledger: Ledger, settings: () => PracticeSettings) {
    this.keys = walletKeysOf(Buffer.from(content.secret, 'hex'));
    this.scan = new ChainScan(content.height);
    this.#assets = content.assets;
    this.#file = file;
    this.#ledger = ledger;
    this.#settings = settings;
    this.#kept = new KeptTransactions(ledger);
  }

  /** Asset ids that the user added. */
  get assets(): readonly string[] {
    return this.#assets;
  }

  /** Brings the scan to where it would be by now. */
  async look(): Promise<WalletView> {
    const chainHeight = await this.#ledger.height();
    this.scan.move(chainHeight, this.#settings());
    const { address } = this.keys;
    // What waits for the next block is known too, or a payment would be forgotten where its node is lost.
    const known = this.scan.height + 1;
    const listed = this.#ledger.transactionsOf(address).filter(({ height }) => height <= known);
    const transactions = [...listed, ...this.#kept.waitingBeside(listed, known)];
    return { chainHeight, transactions, coins: coinsOf(address, transactions, chainHeight) };
  }

  async addAsset(id: string): Promise<void> {
    this.#assets = [...new Set([...this.#assets, id])];
    await this.save();
  }

  save(): Promise<void> {
    const secret = Buffer.from(this.keys.spend.secret).toString('hex');
    return this.#file.write({ secret, height: this.scan.height, assets: this.#assets });
  }

  /** Takes from unlocked coins what the payment needs; the rest comes back. */
  async draft({ outputs, burned = [], ...details }: Payment): Promise<TransactionRequest> {
    const { inputs, change } = await this.spend([
      ...outputs,
      ...burned,
      { assetId: zanoAssetId, amount: details.fee },
    ]);
    return { ...details, payer: this.keys.address, inputs, outputs: [...outputs, ...change] };
  }

  async spend(amounts: readonly Amount[]): Promise<Spending> {
    const { coins } = await this.look();
    const kept = this.#kept.coins;
    const free = coins.filter(({ id }) => !kept.has(id));
    return spendCoins(free, amounts, this.#kept.coinsToExclude(free));
  }

  /** All that another wallet has. */
  async coinsOf(address: string): Promise<readonly OwnedCoin[]> {
    const chainHeight = await this.#ledger.height();
    return coinsOf(address, this.#ledger.transactionsOf(address), chainHeight);
  }

  /** Signs and sends at once. Gives the transaction's id. */
  async submit(request: TransactionRequest): Promise<string> {
    const transaction = signTransaction(request, this.keys);
    const answer = await this.#relay(transaction);
    if (answer.outcome !== 'accepted') {
      throw new EngineRefusal(answer.reason);
    }
    return transaction.request.id;
  }

  /** Keeps back its coins until it is sent, or others are kept. */
  sign(request: TransactionRequest): SignedTransaction {
    const transaction = signTransaction(request, this.keys);
    this.#kept.add(transaction, false);
    return transaction;
  }

  /** `until`: later it doesn't leave any more. In milliseconds since 1970. */
  async send(blob: string, until: number): Promise<BroadcastAnswer> {
    const transaction = readSignedTransaction(blob, this.keys);
    if (!transaction) {
      throw new EngineRefusal('this is no transaction of this wallet');
    }
    this.#kept.add(transaction, true);
    return this.#relay(transaction, until);
  }

  /** Gives the ids of those that are this wallet's. */
  keepOnly(blobs: readonly string[], givenUp: readonly string[]): readonly string[] {
    const read = (blob: string) => readSignedTransaction(blob, this.keys) ?? [];
    const transactions = blobs.flatMap(read);
    this.#kept.keepOnly(transactions, givenUp.flatMap(read));
    return transactions.map(({ request }) => request.id);
  }

  async statesOf(ids: readonly string[]): Promise<ZanoTransactionStates> {
    const { chainHeight } = await this.look();
    const { height, isConnected } = this.scan;
    const isUpToDate = isConnected && height >= chainHeight;
    const transactions = ids.map((id): ZanoTransactionState => {
      const minedAt = this.#ledger.transactions.get(id)?.height;
      if (minedAt !== undefined) {
        return minedAt <= height
          ? { tx_id: id, state: 'block', height: minedAt }
          : { tx_id: id, state: 'pool', height: 0 };
      }
      const isVoid = isUpToDate && this.#kept.isVoid(id, height + 1);
      return { tx_id: id, state: isVoid ? 'void' : 'none', height: 0 };
    });
    return { height, transactions };
  }

  async #relay({ request }: SignedTransaction, until = Number.POSITIVE_INFINITY): Promise<BroadcastAnswer> {
    await this.look();
    if (Date.now() > until) {
      return { outcome: 'unsent', reason: 'its time was over' };
    }
    if (!this.scan.isConnected) {
      return { outcome: 'unsent', reason: 'no connection to the daemon' };
    }
    if (this.#settings().losesTransactions) {
      return { outcome: 'accepted' };
    }
    return this.#ledger.offer(request);
  }
}
