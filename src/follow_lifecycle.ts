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
 * Locks the app when it is seen again after a long time in the background, and lets the open wallet rest during a short
 * one. Who comes back from another window has often just paid there: the wallet looks at once.
 */
export function followLifecycle(): Cancel {
  const lock = sl.get(appLockControllerToken);
  const session = sl.get(walletSessionManagerToken);
  const { lifecycle } = sl.get(deviceToken);
  let isResting = false;
  return lifecycle.observe((state) => {
    if (state === 'paused') {
      isResting = true;
      cover(true);
      lock.background();
      PrivacyCover.instance.backgrounded();
      session.wallet?.pauseSync().catch(logFailure);
    } else if (state === 'resumed' || (state === 'inactive' && lock.isDue)) {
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
      if (session.wallet) {
        cover(false);
      } else {
        afterNextFrame(() => cover(lifecycle.state === 'paused'));
      }
    } else if (state === 'inactive') {
      cover(false);
      queueMicrotask(() => {
        // Beside another window it is looked at, too. On the way to the front this state is over by now.
        if (isResting && lifecycle.state === 'inactive') {
          isResting = false;
          session.wallet?.resumeSync().catch(logFailure);
        }
      });
    }
  });
}

/**
 * From the moment when the app is out of sight until it is known whether it locks: whoever comes to the device would see
 * what was open before any PIN. It is a matter of style alone, so that nothing below loses the keyboard.
 */
function cover(isLaid: boolean): void {
  document.documentElement.toggleAttribute('data-covered', isLaid);
}

/** By then the lock screen is drawn in place of what was open. */
function afterNextFrame(work: () => void): void {
  requestAnimationFrame(() => requestAnimationFrame(work));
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
