import { ChangeNotifier, type ValueListenable, ValueNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';
import type { CoinType } from '../coins/coin_type';
import { AppLogger } from '../utils/logger';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import { type CloseKind, DroppedWallets } from './dropped_wallets';
import type { PendingSwitch } from './pending_switch';

/** How the current unlock was proven. "nothing": no PIN was entered since the app locked. */
export type UnlockedWith = 'nothing' | 'pin';

interface BeginOptions {
  /** Left out: stays as it is. */
  readonly unlockedWith?: UnlockedWith;
}

/**
 * Holds the one open wallet and tells when it changes. The open wallet can change, and the app can lock, during any
 * wait. Whoever talks to the wallet compares the generation, whoever opens one the lock generation:
 *
 *     const { generation } = session;
 *     const balances = await wallet.getBalances();
 *     if (session.generation !== generation) {
 *       return; // they belong to another wallet
 *     }
 */
export class WalletSessionManager extends ChangeNotifier {
  readonly #dropped = new DroppedWallets();
  readonly #pendingSwitch = new ValueNotifier<PendingSwitch | null>(null);
  #wallet: LifecycleWallet | null = null;
  #walletId: string | null = null;
  #generation = 0;
  #lockGeneration = 0;
  #unlockedWith: UnlockedWith = 'nothing';
  #changesInProgress = 0;
  #settled: PromiseWithResolvers<void> | null = null;
  #deletingWalletId: string | null = null;

  get wallet(): LifecycleWallet | null {
    return this.#wallet;
  }

  get walletId(): string | null {
    return this.#walletId;
  }

  /** Rises whenever a wallet becomes the open one or the session ends. */
  get generation(): number {
    return this.#generation;
  }

  /** Rises whenever the app locks. Read when an open starts, it is the token that says whether it may still end. */
  get lockGeneration(): number {
    return this.#lockGeneration;
  }

  get unlockedWith(): UnlockedWith {
    return this.#unlockedWith;
  }

  get pendingSwitch(): ValueListenable<PendingSwitch | null> {
    return this.#pendingSwitch;
  }

  /** Resolves when all dropped wallets have closed. Null when none is closing. */
  get pendingCloses(): Promise<void> | null {
    return this.#dropped.pendingCloses;
  }

  begin(walletId: string, wallet: LifecycleWallet, { unlockedWith }: BeginOptions = {}): void {
    const previous = this.#wallet;
    this.#generation += 1;
    this.#unlockedWith = unlockedWith ?? this.#unlockedWith;
    this.#wallet = wallet;
    this.#walletId = walletId;
    AppLogger.i(`Wallet session started for "${walletId}".`);
    this.notifyListeners();
    this.endPendingSwitch(walletId);
    if (previous && previous !== wallet) {
      this.#dropped.close(previous, 'plain', 'replaced by a new session');
    }
  }

  /** False when the app locked since `lockToken` was read: then the wallet is closed again. */
  beginUnlessLocked(
    lockToken: number,
    walletId: string,
    wallet: LifecycleWallet,
    options?: BeginOptions,
  ): boolean {
    if (lockToken === this.#lockGeneration) {
      this.begin(walletId, wallet, options);
      return true;
    }
    AppLogger.i(`Wallet "${walletId}" finished opening after the app locked; closing it.`);
    this.#dropped.close(wallet, 'plain', 'opened after the app locked');
    return false;
  }

  clear(): void {
    this.#end('plain');
  }

  /** For when another wallet opens next: the pending switch to it goes on. */
  clearForSwitch(): void {
    this.#end('switch');
  }

  /** Returns at once; the wallet closes in the background. */
  lock(): void {
    this.#lockGeneration += 1;
    this.#unlockedWith = 'nothing';
    this.#end('plain');
  }

  #end(kind: CloseKind): void {
    const dropped = this.#wallet;
    this.#generation += 1;
    this.#wallet = null;
    this.#walletId = null;
    if (kind === 'plain') {
      this.#pendingSwitch.value = null;
    }
    this.notifyListeners();
    if (dropped) {
      const reason = kind === 'plain' ? 'session cleared' : 'session cleared for wallet switch';
      this.#dropped.close(dropped, kind, reason);
    }
  }

  /** Closes a wallet that never became the open one, in the background. Whoever opens the next one waits for it. */
  discard(wallet: LifecycleWallet, reason: string): void {
    this.#dropped.close(wallet, 'plain', reason);
  }

  /** Runs what opens, switches, creates, restores or deletes a wallet, so that others can wait for its end. */
  async changeSession<T>(change: () => Promise<T>): Promise<T> {
    this.#changesInProgress += 1;
    try {
      return await change();
    } finally {
      this.#changesInProgress -= 1;
      if (this.#changesInProgress === 0) {
        this.#settled?.resolve();
        this.#settled = null;
      }
    }
  }

  /** A wallet is being opened, switched to, created, restored or deleted, or waits for its turn. */
  get isChanging(): boolean {
    return this.#changesInProgress > 0;
  }

  async changesSettled(): Promise<void> {
    if (this.isChanging) {
      this.#settled ??= Promise.withResolvers<void>();
      await this.#settled.promise;
    }
  }

  /** Resolves when the dropped wallets of these coins have closed, and those whose coin isn't known. */
  settledFor(coins: ReadonlySet<CoinType>): Promise<void> {
    return this.#dropped.settledFor(coins);
  }

  get deletingWalletId(): string | null {
    return this.#deletingWalletId;
  }

  isDeleting(walletId: string): boolean {
    return this.#deletingWalletId === walletId;
  }

  beginDeleting(walletId: string): void {
    this.#setDeleting(walletId);
  }

  endDeleting(): void {
    this.#setDeleting(null);
  }

  #setDeleting(walletId: string | null): void {
    if (this.#deletingWalletId !== walletId) {
      this.#deletingWalletId = walletId;
      this.notifyListeners();
    }
  }

  /** False when the app locked since `lockToken` was read: that PIN proves nothing any more. */
  recordPinEntered(lockToken: number): boolean {
    if (lockToken !== this.#lockGeneration) {
      return false;
    }
    this.#unlockedWith = 'pin';
    return true;
  }

  recordPinCleared(): void {
    this.#unlockedWith = 'nothing';
  }

  beginPendingSwitch(target: PendingSwitch): void {
    this.#pendingSwitch.value = target;
  }

  endPendingSwitch(walletId: string): void {
    if (this.#pendingSwitch.value?.walletId === walletId) {
      this.#pendingSwitch.value = null;
    }
  }
}

export const walletSessionManagerToken = token<WalletSessionManager>('WalletSessionManager');
