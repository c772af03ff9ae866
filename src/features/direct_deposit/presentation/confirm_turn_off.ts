/*
 * Asks before Direct Deposit is turned off, with staying on as the preferred choice, and hands the
 * dialog's answer back; the turning off is left to the caller.
 */
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { DirectDepositMessages } from '#/l10n/direct_deposit_messages';
import type { Router } from '#/toolkit/navigation/router';

export function confirmTurnOff(router: Router): Promise<boolean> {
  return showAppConfirm(router, {
    message: DirectDepositMessages.turnOffQuestion,
    cancelLabel: DirectDepositMessages.keepOn,
    confirmLabel: DirectDepositMessages.turnOffShort,
    destructive: true,
    cancelPreferred: true,
    cancelKey: 'dd_keep_on',
    confirmKey: 'dd_turn_off_confirm',
  });
}
