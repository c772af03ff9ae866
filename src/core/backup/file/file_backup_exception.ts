import { AppException } from '../../error/exceptions';

export type FileBackupError =
  | 'notABackup'
  /** It was one. */
  | 'damaged'
  | 'needsNewerApp'
  | 'wrongPassword';

/** A file can't be opened as a backup. */
export class FileBackupException extends AppException {
  constructor(
    readonly kind: FileBackupError,
    /** For the log. */
    readonly detail: string,
  ) {
    super(`FileBackupException(${kind}): ${detail}`);
  }
}
