import { CoinType } from '#/core/coins/coin_type';
import { ScreenSession } from '#/core/session/screen_session';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import { EngineStoppedSyncStatus, FailedSyncStatus, NotConnectedSyncStatus } from '#/core/wallet/sync_status';
import { withTimeLimit } from '#/toolkit/timers';
import { isSyncUnderWay } from './is_sync_under_way';

const longestSyncRoundMs = 10_000;

/** What the home screen asks of the open wallet. */
export class HomeSession extends ScreenSession {
  override readonly onlyShows = true;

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
}
