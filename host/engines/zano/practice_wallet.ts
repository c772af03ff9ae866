import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { EngineRefusal } from '../engine_refusal';
import { ChainScan } from './chain_scan';
import { coinsOf, type OwnedCoin } from './coins_of';
import type { Ledger } from './ledger';
import type { PracticeSettings } from './practice_settings';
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
  #assets: readonly string[];

  constructor(content: WalletContent, file: WalletFile, ledger: Ledger, settings: () => PracticeSettings) {
    this.keys = walletKeysOf(Buffer.from(content.secret, 'hex'));
    this.scan = new ChainScan(content.height);
    this.#assets = content.assets;
    this.#file = file;
    this.#ledger = ledger;
    this.#settings = settings;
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
    const transactions = this.#ledger.transactionsOf(address).filter(({ height }) => height <= known);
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

  /** Takes from unlocked coins what the payment needs; the rest comes back. Gives the transaction's id. */
  async pay({ outputs, burned = [], ...details }: Payment): Promise<string> {
    const { inputs, change } = await this.spend([
      ...outputs,
      ...burned,
      { assetId: zanoAssetId, amount: details.fee },
    ]);
    return this.submit({ ...details, payer: this.keys.address, inputs, outputs: [...outputs, ...change] });
  }

  async spend(amounts: readonly Amount[]): Promise<Spending> {
    const { coins } = await this.look();
    return spendCoins(coins, amounts);
  }

  /** All that another wallet has. */
  async coinsOf(address: string): Promise<readonly OwnedCoin[]> {
    const chainHeight = await this.#ledger.height();
    return coinsOf(address, this.#ledger.transactionsOf(address), chainHeight);
  }

  async submit(request: TransactionRequest): Promise<string> {
    if (!this.scan.isConnected) {
      throw new EngineRefusal('no connection to the daemon');
    }
    return this.#ledger.submit(request);
  }
}
