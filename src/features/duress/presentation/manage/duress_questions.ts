/*
 * Holds the confirmation dialogs for turning duress mode off, deleting or removing decoys and
 * leaving the backup. Each function only builds the texts and opens the dialog; the change itself
 * is up to the caller, after the answer.
 */
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { DuressMessages } from '#/l10n/duress_messages';
import type { Router } from '#/toolkit/navigation/router';

/** What is asked before something changes. Each answers true only when the person agrees. */
export const duressQuestions = {
  // The number of decoys goes into the message. Unlike the two that delete, this dialog is not
  // marked destructive.
  turnOff: (router: Router, decoys: number) =>
    showAppConfirm(router, {
      title: DuressMessages.turnOffTitle,
      message: DuressMessages.duressTurnOffBody(decoys),
      cancelLabel: DuressMessages.cancel,
      confirmLabel: DuressMessages.turnOffConfirm,
      confirmKey: 'duress_turn_off_confirm',
    }),

  // isBackedUp chooses between two messages and has no effect on what gets deleted. It is taken as
  // given, so the caller has to pass the present state of the backup.
  deleteDecoys: (router: Router, decoys: number, isBackedUp: boolean) =>
    showAppConfirm(router, {
      title: DuressMessages.deleteDecoysTitle,
      message: isBackedUp
        ? DuressMessages.duressDeleteDecoysBodyWithBackup(decoys)
        : DuressMessages.duressDeleteDecoysBody(decoys),
      cancelLabel: DuressMessages.cancel,
      confirmLabel: DuressMessages.deleteDecoysConfirm,
      destructive: true,
      confirmKey: 'duress_delete_confirm',
    }),

  // For a single decoy, so no number is needed; the message again depends on isBackedUp.
  removeDecoy: (router: Router, isBackedUp: boolean) =>
    showAppConfirm(router, {
      title: DuressMessages.removeTitle,
      message: isBackedUp ? DuressMessages.removeBodyWithBackup : DuressMessages.removeBody,
      cancelLabel: DuressMessages.cancel,
      confirmLabel: DuressMessages.remove,
      destructive: true,
      confirmKey: 'duress_remove_confirm',
    }),

  // Asks about leaving the backup, with one fixed text whatever the number of decoys.
  leaveBackup: (router: Router) =>
    showAppConfirm(router, {
      title: DuressMessages.leaveBackupTitle,
      message: DuressMessages.leaveBackupBody,
      cancelLabel: DuressMessages.cancel,
      confirmLabel: DuressMessages.leaveBackup,
      confirmKey: 'duress_backup_off_confirm',
    }),
};
