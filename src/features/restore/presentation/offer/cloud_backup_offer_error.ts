/*
 * Reduces backup failures to the kinds the offer has words for. Thrown errors and sync outcomes
 * come in through separate functions and meet in one lookup table, whose values also make up the
 * error type. In both, a pause reason takes precedence over the failure's kind.
 */
import type { BackupPauseReason } from '#/core/backup/sync/backup_pause_reason';
import { classifyFailure } from '#/core/backup/sync/classify_failure';
import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import { SyncFailed, type SyncOutcome, SyncPaused } from '#/core/backup/sync/sync_outcome';

/**
 * 'throttled' is entered as 'offline' so that orUnreachable can later turn it into 'unreachable'
 * when there is a connection.
 */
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
  /** This device's own. */
  diskFull: 'diskFull',
} as const;

/** What keeps the backup from having the new wallet, as the person is told. */
export type CloudBackupOfferError = (typeof errors)[keyof typeof errors] | 'unreachable' | 'generic';

/**
 * A kind without a row, such as 'accountChanged', finds undefined and becomes 'generic'.
 */
function errorForKind(kind: string): CloudBackupOfferError {
  return (errors as Readonly<Partial<Record<string, CloudBackupOfferError>>>)[kind] ?? 'generic';
}

export function offerErrorOf(error: unknown): CloudBackupOfferError {
  if (error instanceof BackupReadOnlyException) {
    return 'needsNewerApp';
  }
  const { kind, pauseReason } = classifyFailure(error);
  return errorForKind(pauseReason ?? kind);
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
