import type { ValueListenable } from '#/toolkit/change_notifier';
import type { Stream } from '#/toolkit/stream';
import type { CoinType } from '../coins/coin_type';
import { WalletException } from '../error/exceptions';
import { SyncStatusSource } from './sync/sync_status_source';
import type { SyncStatus } from './sync_status';

/** What the wallets of all chains have in common: they tell how far they are with the chain, and they live once. */
export abstract class ChainWallet {
  abstract readonly coin: CoinType;
  protected readonly statuses = new SyncStatusSource();
  #isClosed = false;
  #closing: Promise<void> | null = null;

  /** The wallet was opened, made or restored, and has not been freed yet. */
  abstract get isOpen(): boolean;

  /** Frees all that the wallet holds. Runs once, when `isClosed` is true already. */
  protected abstract release(isForSwitch: boolean): Promise<void>;

  get isClosed(): boolean {
    return this.#isClosed;
  }

  get syncStatus(): Stream<SyncStatus> {
    return this.statuses.stream;
  }

  get currentSyncStatus(): SyncStatus {
    return this.statuses.current;
  }

  get isNodeInDoubt(): ValueListenable<boolean> {
    return this.statuses.isNodeInDoubt;
  }

  get hasSyncedThisSession(): boolean {
    return this.statuses.hasSyncedThisSession;
  }

  get isRestoreScanActive(): boolean {
    return false;
  }

  get isAccountActivated(): boolean | null {
    return null;
  }

  /** Whoever closes it again waits for the same end. */
  close(): Promise<void> {
    return this.#end(false);
  }

  closeForSwitch(): Promise<void> {
    return this.#end(true);
  }

  protected ensureNotOpen(operation: 'generate' | 'restore'): void {
    if (this.isOpen) {
      throw new WalletException(`${operation}() called on an already-open wallet`);
    }
  }

  #end(isForSwitch: boolean): Promise<void> {
    this.#isClosed = true;
    this.#closing ??= this.#release(isForSwitch);
    return this.#closing;
  }

  async #release(isForSwitch: boolean): Promise<void> {
    try {
      await this.release(isForSwitch);
    } finally {
      this.statuses.close();
    }
  }
}
