import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showStopRecoveryConfirm } from './show_stop_recovery_confirm';

/** For what needs the wallet engines: asks first when that breaks off the recovery of the open wallet. */
export async function mayCloseWallet(router: Router): Promise<boolean> {
  return !needsScanInterrupt(sl.get(walletSessionManagerToken).wallet) || showStopRecoveryConfirm(router);
}
