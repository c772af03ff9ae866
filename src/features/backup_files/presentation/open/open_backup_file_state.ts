/*
 * Describes one moment of opening a backup file: the step, and the data known by then. It starts
 * at 'picking' and ends at 'opened', 'rejected' or 'cancelled', while 'password' and 'opening'
 * alternate as long as attempts fail.
 */
import type { FileBackupError } from '#/core/backup/file/file_backup_exception';
import type { FileBackupContents } from '#/core/backup/file/file_backup_results';
import { Value } from '#/toolkit/value';

export type OpenBackupFileStep =
  /** The device asks for a file. */
  | 'picking'
  | 'cancelled'
  /** The file is of no use. */
  | 'rejected'
  | 'password'
  | 'opening'
  | 'opened';

export type OpenBackupFileError = FileBackupError | 'failed';

export class OpenBackupFileState extends Value<{
  readonly step: OpenBackupFileStep;
  readonly error: OpenBackupFileError | null;
  readonly createdAtMs: number | null;
  readonly contents: FileBackupContents | null;
}> {
  static readonly initial = new OpenBackupFileState({
    step: 'picking',
    error: null,
    createdAtMs: null,
    contents: null,
  });
}
