/*
 * Reduces exceptions and sync outcomes to the short list of errors the settings can show. Both
 * ways share one lookup by kind, in which a pause reason stands for itself and an unknown kind
 * becomes generic.
 */
import { type BackupPauseReason, isPauseReason } from '#/core/backup/sync/backup_pause_reason';
import { classifyFailure } from '#/core/backup/sync/classify_failure';
import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import { SyncFailed, type SyncOutcome, SyncPaused } from '#/core/backup/sync/sync_outcome';
import { EngineBusyException } from '#/core/error/exceptions';

/** What went wrong, as the person is told. */
export type CloudBackupSettingsError =
  | BackupPauseReason
  | 'wrongPin'
  /** This device has no connection. */
  | 'offline'
  /** It has one, and the cloud doesn't answer. */
  | 'unreachable'
  /** This device's own. */
  | 'diskFull'
  | 'notConfigured'
  | 'cancelled'
  | 'engineBusy'
  | 'restoreFailed'
  | 'walletGone'
  | 'generic';

/**
 * Throttled counts as offline at first; the bloc turns it into unreachable when the device has a
 * connection.
 */
const errorsByKind: Readonly<Record<string, CloudBackupSettingsError>> = {
  offline: 'offline',
  throttled: 'offline',
  cancelled: 'cancelled',
  notConfigured: 'notConfigured',
  diskFull: 'diskFull',
  EngineBusyException: 'engineBusy',
};

function errorForKind(kind: string): CloudBackupSettingsError {
  return isPauseReason(kind) ? kind : (errorsByKind[kind] ?? 'generic');
}

export function errorFor(error: unknown): CloudBackupSettingsError {
  if (error instanceof EngineBusyException) {
    return 'engineBusy';
  }
  // Has to come before the general classification, so that a read-only backup is told as needing a
  // newer app.
  if (error instanceof BackupReadOnlyException) {
    return 'needsNewerApp';
  }
  const { kind, pauseReason } = classifyFailure(error);
  // A pause reason says more than the kind, so it wins when both are there.
  return errorForKind(pauseReason ?? kind);
}

/** Null: nothing went wrong. */
export function errorOfOutcome(outcome: SyncOutcome | null): CloudBackupSettingsError | null {
  if (outcome instanceof SyncPaused) {
    return outcome.reason;
  }
  // An outcome that neither paused nor failed gives null, as does a missing one.
  return outcome instanceof SyncFailed ? (outcome.pauseReason ?? errorForKind(outcome.kind)) : null;
}
