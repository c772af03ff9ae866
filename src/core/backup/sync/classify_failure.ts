/*
 * Turns whatever a sync threw into a kind, a message that is fit to keep, and the answer to
 * whether to pause or try again. The types are checked from top to bottom and the first match
 * decides. What matches none ends as 'diskFull' or 'error', with only the name of its type for a
 * message.
 */
import { isDiskFull } from '../../error/is_disk_full';
import { errorType } from '../../utils/error_type';
import { BackupFormatException, UnsupportedGenerationException } from '../format/backup_exceptions';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { type BackupPauseReason, isPauseReason } from './backup_pause_reason';
import { PauseException, PublishVerificationException } from './sync_exceptions';

interface SyncFailure {
  readonly kind: string;
  /** Never the text of an error that isn't ours: it may quote a phrase. */
  readonly message: string;
  /** Null: the next try may succeed. */
  readonly pauseReason: BackupPauseReason | null;
  /** Milliseconds that the account wants to be left alone. */
  readonly retryAfter: number | null;
}

export function classifyFailure(error: unknown): SyncFailure {
  if (error instanceof PauseException) {
    return failure(error.reason, error.message, error.reason);
  }
  if (error instanceof CloudStoreException) {
    const { kind, message, retryAfter } = error;
    // A kind that is itself a pause reason pauses the backup; with another one the reason stays
    // null. `retryAfter` has to follow the spread, or the null from `failure` would replace it.
    return { ...failure(kind, message, isPauseReason(kind) ? kind : null), retryAfter };
  }
  if (error instanceof UnsupportedGenerationException) {
    return failure(errorType(error), error.message, 'needsNewerApp');
  }
  if (error instanceof PublishVerificationException) {
    return failure('verification', error.detail);
  }
  if (error instanceof BackupFormatException) {
    return failure(errorType(error), error.message);
  }
  return failure(isDiskFull(error) ? 'diskFull' : 'error', errorType(error));
}

function failure(kind: string, message: string, pauseReason: BackupPauseReason | null = null): SyncFailure {
  return { kind, message, pauseReason, retryAfter: null };
}
