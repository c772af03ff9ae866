import { EngineRefusal } from '../engine_refusal';
import { waitOrAbort } from '../wait_or_abort';
import type { Ledger } from './ledger';
import type { PracticeSettings } from './practice_settings';
import { PracticeWallet } from './practice_wallet';
import { createWalletFile, openWalletFile, type WalletContent, type WalletFile } from './wallet_file';
import { refuseAfter } from './wallet_turns';

/** How often a call looks whether the refresh that it waits for is done. */
const refreshCheck = 20;

/** The place for the one wallet that an engine holds. */
export class WalletSlot {
  readonly #ledger: Ledger;
  readonly #settings: () => PracticeSettings;
  #isInitialized = false;
  #wasInitialized = false;
  #wallet: PracticeWallet | null = null;
  /** Of the latest wallet. None is given twice. */
  #handle = -1;

  constructor(ledger: Ledger, settings: () => PracticeSettings) {
    this.#ledger = ledger;
    this.#settings = settings;
  }

  /** False when it was done already. After a reset it can be done again, but need not be. */
  initialize(): boolean {
    const isFirst = !this.#isInitialized;
    this.#isInitialized = true;
    this.#wasInitialized = true;
    return isFirst;
  }

  /** Drops the wallet without saving it. */
  reset(): void {
    this.#wallet = null;
    this.#isInitialized = false;
  }

  get isConnected(): boolean {
    return this.#wallet?.scan.isConnected ?? false;
  }

  /** With its scan where it would be by now. */
  async wallet(handle: number): Promise<PracticeWallet> {
    if (!this.#wallet || handle !== this.#handle) {
      throw new EngineRefusal('no wallet with this handle is open');
    }
    await this.#wallet.look();
    return this.#wallet;
  }

  /** A long refresh has the wallet to itself: this waits for its end. */
  async refreshedWallet(handle: number, reset: AbortSignal): Promise<PracticeWallet> {
    const wallet = await this.wallet(handle);
    while (wallet.scan.isInLongRefresh) {
      await waitOrAbort(refreshCheck, reset);
      refuseAfter(reset);
      await wallet.look();
    }
    return wallet;
  }

  /** Writes a new file for a wallet that knows the chain up to this height. */
  async create(path: string, password: string, secret: Uint8Array, height: number): Promise<number> {
    this.#refuseIfTaken();
    const content = { secret: Buffer.from(secret).toString('hex'), height, assets: [] };
    return this.#hold(content, await createWalletFile(path, password, content));
  }

  async open(path: string, password: string): Promise<number> {
    this.#refuseIfTaken();
    const { content, file } = await openWalletFile(path, password);
    return this.#hold(content, file);
  }

  async close(handle: number): Promise<void> {
    const wallet = await this.wallet(handle);
    this.#wallet = null;
    await wallet.save();
  }

  async save(): Promise<void> {
    await this.#wallet?.save();
  }

  #refuseIfTaken(): void {
    if (!this.#wasInitialized) {
      throw new EngineRefusal('the engine is not initialized');
    }
    if (this.#wallet) {
      throw new EngineRefusal('another wallet is open');
    }
  }

  async #hold(content: WalletContent, file: WalletFile): Promise<number> {
    const wallet = new PracticeWallet(content, file, this.#ledger, this.#settings);
    await this.#ledger.addWallet([wallet.keys.address]);
    this.#wallet = wallet;
    this.#handle += 1;
    return this.#handle;
  }
}
