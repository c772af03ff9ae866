import { AppException } from '../../error/exceptions';
import type { BackupPauseReason } from './backup_pause_reason';

/** The backup can't go on without the user. */
export class PauseException extends AppException {
  constructor(
    readonly reason: BackupPauseReason,
    detail: string,
  ) {
    super(detail);
  }
}

/** What was read back isn't the generation that was uploaded. */
export class PublishVerificationException extends AppException {
  constructor(
    readonly generationId: string,
    readonly detail: string,
  ) {
    super(`PublishVerificationException(${generationId}: ${detail})`);
  }
}

/** A later version of the app wrote the newest backup, so this one may not replace it. */
export class BackupReadOnlyException extends AppException {
  override toString(): string {
    return `BackupReadOnlyException: ${this.message}`;
  }
}

/** What was asked for needs a backup that is on, or a wallet that was removed from it. */
export class BackupStateException extends AppException {}
