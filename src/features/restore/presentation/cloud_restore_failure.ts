import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import { type CloudStoreErrorKind, CloudStoreException } from '#/core/backup/transport/cloud_store_exception';
import { EngineBusyException } from '#/core/error/exceptions';
import { isDiskFull } from '#/core/error/is_disk_full';

export type CloudRestoreFailure =
  /** This device has no connection. */
  | 'offline'
  /** It has one, and the cloud doesn't answer. */
  | 'unreachable'
  | 'noAccount'
  | 'restricted'
  | 'wrongPassword'
  | 'unsupported'
  | 'cancelled'
  | 'engineBusy'
  | 'needsNewerApp'
  | 'nothingFound'
  /** There is a backup. Files or keys of it are missing, or it is damaged. */
  | 'unreadable'
  | 'diskFull'
  | 'generic';

const failuresByKind: Partial<Record<CloudStoreErrorKind, CloudRestoreFailure>> = {
  offline: 'offline',
  throttled: 'offline',
  noAccount: 'noAccount',
  remoteDeleted: 'nothingFound',
  restricted: 'restricted',
  wrongPassword: 'wrongPassword',
  authRevoked: 'restricted',
  cancelled: 'cancelled',
  unsupported: 'unsupported',
};

export function restoreFailureOf(error: unknown): CloudRestoreFailure {
  if (error instanceof EngineBusyException) {
    return 'engineBusy';
  }
  if (error instanceof BackupReadOnlyException) {
    return 'needsNewerApp';
  }
  if (error instanceof CloudStoreException) {
    return failuresByKind[error.kind] ?? 'generic';
  }
  return isDiskFull(error) ? 'diskFull' : 'generic';
}
