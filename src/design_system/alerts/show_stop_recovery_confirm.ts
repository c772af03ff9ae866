/*
 * Fixes the texts and looks of one showAppConfirm question, which mayCloseWallet asks when a scan
 * would be interrupted.
 */
import { AlertMessages } from '#/l10n/alert_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showAppConfirm } from './show_app_confirm';

/** Asks before the open wallet is left while its history recovery runs. */
export function showStopRecoveryConfirm(router: Router): Promise<boolean> {
  // The two flags together give cancel the accent, make confirm destructive and stop a tap outside
  // from closing it.
  return showAppConfirm(router, {
    title: AlertMessages.stopRecoveryTitle,
    message: AlertMessages.stopRecoveryBody,
    cancelLabel: AlertMessages.stopRecoveryCancel,
    cancelKey: 'stop_recovery_cancel',
    cancelPreferred: true,
    confirmLabel: AlertMessages.stopRecoveryConfirm,
    confirmKey: 'stop_recovery_confirm',
    destructive: true,
  });
}
