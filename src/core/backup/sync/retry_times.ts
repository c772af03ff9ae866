import type { SecureRandom } from '../../crypto/secure_random';
import type { CloudBackupSyncState } from './cloud_backup_sync_state';
import { isUserTrigger, type SyncTrigger } from './sync_trigger';

const shortestWaitMs = 30_000;
const longestWaitMs = 6 * 60 * 60 * 1000;

interface BackoffInput {
  /** How many syncs have failed in a row. */
  readonly failures: number;
  /** What the account asks for. */
  readonly retryAfter: number | null;
  readonly random: SecureRandom;
}

/** How long to wait after a failure. Not the same on all devices: they would come back all at once. */
export function backoffMs({ failures, random, retryAfter }: BackoffInput): number {
  const wait = Math.min(shortestWaitMs * 2 ** Math.min(failures - 1, 20), longestWaitMs);
  const [byte = 0] = random(1);
  return Math.max(Math.round(wait * (0.8 + (0.4 * byte) / 255)), retryAfter ?? 0);
}

/**
 * When the next sync may begin by itself. Null: now. A time that was set by a clock far ahead doesn't count: it would
 * keep the backup waiting for years.
 */
export function retryTimeOf(
  { lastAttemptAtMs, nextRetryAtMs }: CloudBackupSyncState,
  nowMs: number,
): number | null {
  const clockWentBack = (lastAttemptAtMs ?? 0) > nowMs;
  return nextRetryAtMs !== null && nextRetryAtMs > nowMs && !clockWentBack ? nextRetryAtMs : null;
}

/** Whether a sync may look if the reason to pause is still there. */
export function mayRetryPause(state: CloudBackupSyncState, trigger: SyncTrigger, nowMs: number): boolean {
  switch (state.pauseReason) {
    case null:
    case 'authRevoked':
    case 'noAccount':
    case 'restricted':
    case 'wrongPassword':
      return true;
    case 'quota':
      return isUserTrigger(trigger) || (state.nextRetryAtMs !== null && retryTimeOf(state, nowMs) === null);
    case 'needsNewerApp':
      return isUserTrigger(trigger);
    default:
      return trigger === 'enable';
  }
}
