import { CoinType } from '#/core/coins/coin_type';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { EngineStoppedSyncStatus, FailedSyncStatus, NotConnectedSyncStatus } from '#/core/wallet/sync_status';
import type { Cancel } from '#/toolkit/cancel';
import { withTimeLimit } from '#/toolkit/timers';
import { isSyncUnderWay } from './is_sync_under_way';

const longestSyncRoundMs = 10_000;

/** The open wallet, as long as the home screen that was made for it may speak of it. */
export class HomeSession {
  readonly wallet: WalletBase;
  readonly walletId: string;
  readonly #sessions: WalletSessionManager;
  readonly #generation: number;
  #isLeft = false;

  constructor(walletId: string, wallet: WalletBase, sessions: WalletSessionManager) {
    this.wallet = wallet;
    this.walletId = walletId;
    this.#sessions = sessions;
    this.#generation = sessions.generation;
  }

  /** False for good once the screen has gone, the wallet was closed or the app locked. Whoever has waited asks it again. */
  get isActive(): boolean {
    return !this.#isLeft && !this.wallet.isClosed && this.#sessions.generation === this.#generation;
  }

  /** The wallet can be asked for its funds. In the first scan they are incomplete, and Zano's engine can't sync and answer. */
  get isReadable(): boolean {
    const { coin, currentSyncStatus, isRestoreScanActive } = this.wallet;
    const isEngineBusy = coin === CoinType.zano && isSyncUnderWay(currentSyncStatus);
    return this.isActive && !isRestoreScanActive && !isEngineBusy;
  }

  /** Opening the wallet has started its sync already. Another start would throw one that runs back to its beginning. */
  async ensureSyncing(): Promise<void> {
    const { currentSyncStatus: status } = this.wallet;
    const isStartable = status instanceof NotConnectedSyncStatus || status instanceof FailedSyncStatus;
    if (isStartable && !(status instanceof EngineStoppedSyncStatus)) {
      await this.wallet.startSync();
    }
  }

  /** Lets the wallet look at the chain now, if it can be told to. Never rejects: what it knows can still be read. */
  async syncNow(): Promise<void> {
    const sync = capabilityOf(this.wallet, 'SyncNowOps');
    if (!sync) {
      return;
    }
    try {
      await withTimeLimit(sync.syncNow(), longestSyncRoundMs, () =>
        AppLogger.d(
          `Home: sync round still running after ${longestSyncRoundMs / 1000}s; reading what the engine has`,
        ),
      );
    } catch (error) {
      AppLogger.w(`Home: sync round failed: ${error}`);
    }
  }

  /** Called while the wallet still answers: it closes right afterwards. */
  onEnd(listener: () => void): Cancel {
    return this.#sessions.addListener(() => {
      if (!this.isActive) {
        listener();
      }
    });
  }

  leave(): void {
    this.#isLeft = true;
  }
}
