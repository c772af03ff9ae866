/*
 * Checks which triggers may look again after a pause, and when a stored retry time stops counting.
 * The cases derive from one state whose last attempt was at 10 and whose retry time is 100, so 50
 * is too early and 100 is just due.
 */
import { expect, test } from 'vitest';
import type { BackupPauseReason } from './backup_pause_reason';
import { CloudBackupSyncState } from './cloud_backup_sync_state';
import { mayRetryPause, retryTimeOf } from './retry_times';
import type { SyncTrigger } from './sync_trigger';

const triggers: readonly SyncTrigger[] = ['enable', 'manual', 'foreground', 'periodic'];
const state = new CloudBackupSyncState({ devicePseudonym: 'dev', lastAttemptAtMs: 10, nextRetryAtMs: 100 });

test.each<[BackupPauseReason, number, SyncTrigger[]]>([
  ['noAccount', 50, ['enable', 'manual', 'foreground', 'periodic']],
  ['quota', 50, ['enable', 'manual']],
  ['quota', 100, ['enable', 'manual', 'foreground', 'periodic']],
  ['needsNewerApp', 100, ['enable', 'manual']],
  ['accountChanged', 100, ['enable']],
  ['remoteDeleted', 100, ['enable']],
])('after %s at %i these may look again: %j', (pauseReason, nowMs, expected) => {
  const paused = state.copyWith({ pauseReason });
  expect(triggers.filter((trigger) => mayRetryPause(paused, trigger, nowMs))).toEqual(expected);
});

test('a retry time from a clock that was far ahead holds up nothing', () => {
  expect([retryTimeOf(state, 50), retryTimeOf(state, 100)]).toEqual([100, null]);
  // An attempt at 90 lies after the present 50, so the clock must have gone back, and the 100 it
  // set is dropped.
  expect(retryTimeOf(state.copyWith({ lastAttemptAtMs: 90 }), 50)).toBeNull();
});
