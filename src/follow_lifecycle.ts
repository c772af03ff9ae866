import { nodeSelectionServiceToken } from './core/nodes/node_selection_service';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { AppLogger } from './core/utils/logger';
import { appLockControllerToken } from './features/unlock/domain/app_lock_controller';
import { PrivacyCover } from './features/unlock/domain/privacy_cover';
import { deviceToken } from './platform/device';
import type { Cancel } from './toolkit/cancel';
import { sl } from './toolkit/locator';

/** Locks the app after a long time in the background, and lets the open wallet rest during a short one. */
export function followLifecycle(): Cancel {
  const lock = sl.get(appLockControllerToken);
  const session = sl.get(walletSessionManagerToken);
  return sl.get(deviceToken).lifecycle.observe((state) => {
    if (state === 'paused') {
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
      } else {
        wallet?.resumeSync().catch(logFailure);
      }
    }
  });
}

function logFailure(error: unknown): void {
  AppLogger.w(`Lifecycle: the open wallet's sync did not follow (ignored): ${error}`);
}
