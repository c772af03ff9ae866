import { recoveryOpenApproved } from '#/core/lifecycle/open/recovery_open_approved';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { showOpenRecoveryConfirm } from '#/design_system/alerts/show_open_recovery_confirm';
import { showStopRecoveryConfirm } from '#/design_system/alerts/show_stop_recovery_confirm';
import type { Router } from '#/toolkit/navigation/router';
import { refusedWhileSwitching } from './refused_while_switching';

/** What the state holder of a list of wallets does for the list. */
export interface WalletList {
  readonly isClosed: boolean;
  /** Makes the wallet the active one and asks for the PIN. */
  unlock(walletId: string): void;
  switchTo(walletId: string): void;
}

interface WalletTap {
  readonly record: WalletRecord;
  readonly isActive: boolean;
  /** Nobody has entered a PIN since the app locked. */
  readonly isLocked: boolean;
}

/** Opens the tapped wallet, after whatever has to be asked first. */
export async function handleWalletTap(
  { record, isActive, isLocked }: WalletTap,
  list: WalletList,
  session: WalletSessionManager,
  router: Router,
): Promise<void> {
  const { id, needsRecovery } = record;
  const agrees = async (ask: typeof showOpenRecoveryConfirm) => (await ask(router)) && !list.isClosed;

  if (isActive && (session.wallet || !isLocked)) {
    return;
  }
  if (!isLocked && refusedWhileSwitching(session)) {
    return;
  }
  if (!isLocked && needsScanInterrupt(session.wallet) && !(await agrees(showStopRecoveryConfirm))) {
    return;
  }
  if (needsRecovery && !(await agrees(showOpenRecoveryConfirm))) {
    return;
  }
  if (!isLocked) {
    list.switchTo(id);
    return;
  }
  if (needsRecovery) {
    recoveryOpenApproved.set();
  }
  list.unlock(id);
}
