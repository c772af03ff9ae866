/*
 * Names the restore bloc that is built from a file's contents, given to the locator as parameter.
 */
import type { FileBackupContents } from '#/core/backup/file/file_backup_results';
import type { CloudRestoreBloc } from '#/features/restore/presentation/cloud_restore_bloc';
import { token } from '#/toolkit/locator';

export const fileRestoreBlocToken = token<CloudRestoreBloc, FileBackupContents>('CloudRestoreBloc file');
