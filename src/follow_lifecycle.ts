import { nodeSelectionServiceToken } from './core/nodes/node_selection_service';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { AppLogger } from './core/utils/logger';
import { capabilityOf } from './core/wallet/capability_of';
import type { LifecycleWallet } from './core/wallet/lifecycle_wallet';
import { SyncedSyncStatus } from './core/wallet/sync_status';
import { appLockControllerToken } from './features/unlock/domain/app_lock_controller';
import { PrivacyCover } from './features/unlock/domain/privacy_cover';
import { deviceToken } from './platform/device';
import type { Cancel } from './toolkit/cancel';
import { sl } from './toolkit/locator';

/**
 * Locks the app after a long time in the background, and lets the open wallet rest during a short one. Who comes back
 * from another window has often just paid there: the wallet looks at once.
 */
export function followLifecycle(): Cancel {
  const lock = sl.get(appLockControllerToken);
  const session = sl.get(walletSessionManagerToken);
  let isResting = false;
  return sl.get(deviceToken).lifecycle.observe((state) => {
    if (state === 'paused') {
      isResting = true;
      lock.background();
      PrivacyCover.instance.backgrounded();
      session.wallet?.pauseSync().catch(logFailure);
    } else if (state === 'resumed') {
      // Read before anything can lock.
      const { wallet } = session;
      const hasLocked = lock.resume();
      void PrivacyCover.instance.reveal(hasLocked);
      if (hasLocked) {
        void sl.get(nodeSelectionServiceToken).autoPickFastest();
      } else if (wallet) {
        (isResting ? wallet.resumeSync() : lookNow(wallet)).catch(logFailure);
      }
      isResting = false;
    }
  });
}

async function lookNow(wallet: LifecycleWallet): Promise<void> {
  // One that still catches up is looking already.
  if (wallet.currentSyncStatus instanceof SyncedSyncStatus) {
    await capabilityOf(wallet, 'SyncNowOps')?.syncNow();
  }
}

function logFailure(error: unknown): void {
  AppLogger.w(`Lifecycle: the open wallet's sync did not follow (ignored): ${error}`);
}
