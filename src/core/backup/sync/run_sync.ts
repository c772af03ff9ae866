import { type AccountReading, attemptSync } from './attempt_sync';
import type { CloudBackupTools } from './cloud_backup_parts';
import { isBackupBack } from './is_backup_back';
import { recordFailure } from './record_failure';
import { mayRetryPause, retryTimeOf } from './retry_times';
import { SyncDeferred, SyncDisabled, type SyncOutcome, SyncPaused, SyncSuspended } from './sync_outcome';
import { isUserTrigger, type SyncTrigger } from './sync_trigger';
import { writerBuild } from './writer_build';

/** One sync, if it may begin now. Throws only when the state of the backup can't be read or written. */
export async function runSync(
  tools: CloudBackupTools,
  trigger: SyncTrigger,
  reading: AccountReading | null = null,
): Promise<SyncOutcome> {
  const { clock, decoyLoaded, states } = tools;
  let state = await states.read();
  if (!state.enabled) {
    return new SyncDisabled();
  }
  if (decoyLoaded()) {
    return new SyncSuspended();
  }
  const nowMs = clock.now();
  if (state.pauseReason === 'needsNewerApp' && state.writerBuild !== writerBuild) {
    // The app was updated since.
    state = await states.update((old) => old.copyWith({ pauseReason: null, pauseDetail: null, writerBuild }));
  }
  const { pauseReason } = state;
  const mayLook =
    mayRetryPause(state, trigger, nowMs) || (pauseReason === 'remoteDeleted' && (await isBackupBack(tools)));
  if (pauseReason !== null && !mayLook) {
    return new SyncPaused({ reason: pauseReason, detail: state.pauseDetail });
  }
  const nextRetryAtMs = retryTimeOf(state, nowMs);
  if (!isUserTrigger(trigger) && pauseReason === null && nextRetryAtMs !== null) {
    return new SyncDeferred({ nextRetryAtMs });
  }
  await states.update((old) => old.copyWith({ lastAttemptAtMs: nowMs, writerBuild }));
  try {
    return await attemptSync(tools, trigger, reading);
  } catch (error) {
    // A change of profile takes the account away. That is no trouble to tell the owner about, once he is back.
    return decoyLoaded() ? new SyncSuspended() : recordFailure(error, { ...tools, nowMs: clock.now() });
  }
}
