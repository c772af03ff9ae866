import { Value } from '#/toolkit/value';
import type { BackupPauseReason } from './backup_pause_reason';

/** The backup is off on this device. */
export class SyncDisabled extends Value {}

/** A decoy profile is loaded, or the profile changes. */
export class SyncSuspended extends Value {}

/** The backup waits for the user. */
export class SyncPaused extends Value<{
  readonly reason: BackupPauseReason;
  readonly detail: string | null;
}> {}

/** It is too early to try again. */
export class SyncDeferred extends Value<{ readonly nextRetryAtMs: number }> {}

export class SyncUpToDate extends Value {}

/** A generation was published, or one of another device taken over. */
export class SyncPublished extends Value {}

export class SyncFailed extends Value<{
  readonly kind: string;
  readonly message: string;
  readonly willRetry: boolean;
  readonly nextRetryAtMs: number | null;
  readonly pauseReason: BackupPauseReason | null;
}> {}

/** How a sync ended. */
export type SyncOutcome =
  SyncDisabled | SyncSuspended | SyncPaused | SyncDeferred | SyncUpToDate | SyncPublished | SyncFailed;
