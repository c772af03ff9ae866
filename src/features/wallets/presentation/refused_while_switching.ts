import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { showStillOpening } from './show_still_opening';

/** Whether another wallet is still being opened; then it says so. */
export function refusedWhileSwitching(session: WalletSessionManager): boolean {
  if (!session.pendingSwitch.value) {
    return false;
  }
  showStillOpening(session);
  return true;
}
