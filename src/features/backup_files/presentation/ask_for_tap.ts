import type { AskForTap } from '#/core/backup/file/backup_file_port';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { BackupMessages } from '#/l10n/backup_messages';
import type { Router } from '#/toolkit/navigation/router';

/** The device opens its file dialogs only shortly after a tap, and what came before may have taken longer. */
export function askForTap(router: Router): AskForTap {
  const cancelLabel = BackupMessages.cancel;
  return (method) =>
    showAppConfirm(
      router,
      method === 'save'
        ? {
            cancelLabel,
            title: BackupMessages.readyToSave,
            message: BackupMessages.chooseWhere,
            confirmLabel: BackupMessages.saveAs,
            confirmKey: 'backup_choose_place',
          }
        : {
            cancelLabel,
            title: BackupMessages.readyToOpen,
            message: BackupMessages.fileNameEnd,
            confirmLabel: BackupMessages.chooseFile,
            confirmKey: 'backup_choose_file',
          },
    );
}
