import { AlertMessages } from '#/l10n/alert_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showAppConfirm } from './show_app_confirm';

/** Asks before a wallet is opened that has to recover its history first. */
export function showOpenRecoveryConfirm(router: Router): Promise<boolean> {
  return showAppConfirm(router, {
    title: AlertMessages.openRecoveryTitle,
    message: AlertMessages.openRecoveryBody,
    cancelLabel: AlertMessages.cancel,
    confirmLabel: AlertMessages.openRecoveryConfirm,
    confirmKey: 'open_recovery_confirm',
  });
}
