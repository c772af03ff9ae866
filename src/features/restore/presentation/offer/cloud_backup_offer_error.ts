import type { BackupPauseReason } from '#/core/backup/sync/backup_pause_reason';
import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import { SyncFailed, type SyncOutcome, SyncPaused } from '#/core/backup/sync/sync_outcome';
import { CloudStoreException } from '#/core/backup/transport/cloud_store_exception';

const errors = {
  offline: 'offline',
  throttled: 'offline',
  noAccount: 'noAccount',
  restricted: 'restricted',
  wrongPassword: 'wrongPassword',
  authRevoked: 'restricted',
  quota: 'quota',
  needsNewerApp: 'needsNewerApp',
  cancelled: 'cancelled',
  unsupported: 'unsupported',
  notConfigured: 'notConfigured',
} as const;

/** What keeps the backup from having the new wallet, as the person is told. */
export type CloudBackupOfferError = (typeof errors)[keyof typeof errors] | 'unreachable' | 'generic';

function errorForKind(kind: string): CloudBackupOfferError {
  return (errors as Readonly<Partial<Record<string, CloudBackupOfferError>>>)[kind] ?? 'generic';
}

export function offerErrorOf(error: unknown): CloudBackupOfferError {
  if (error instanceof BackupReadOnlyException) {
    return 'needsNewerApp';
  }
  return error instanceof CloudStoreException ? errorForKind(error.kind) : 'generic';
}

/** Null: the sync went well. */
export function offerErrorOfSync(outcome: SyncOutcome | null): CloudBackupOfferError | null {
  const pauseReason: BackupPauseReason | null =
    outcome instanceof SyncPaused
      ? outcome.reason
      : outcome instanceof SyncFailed
        ? outcome.pauseReason
        : null;
  if (pauseReason) {
    return errorForKind(pauseReason);
  }
  return outcome instanceof SyncFailed ? errorForKind(outcome.kind) : null;
}
