/*
 * Turns an error into a stored state, a log line and a SyncFailed. The classified error takes one
 * of two ways: with a reason to pause the count starts over and no retry is promised, otherwise
 * the count goes up and sets the next wait.
 */
import type { SecureRandom } from '../../crypto/secure_random';
import { AppLogger } from '../../utils/logger';
import { classifyFailure } from './classify_failure';
import { backoffMs } from './retry_times';
import { SyncFailed } from './sync_outcome';
import type { SyncStateStore } from './sync_state_store';

const quotaPauseMs = 24 * 60 * 60 * 1000;

interface FailureContext {
  readonly states: Pick<SyncStateStore, 'update'>;
  readonly nowMs: number;
  readonly random: SecureRandom;
}

/** Notes why a sync failed, and when the next one may begin. */
export async function recordFailure(
  error: unknown,
  { nowMs, random, states }: FailureContext,
): Promise<SyncFailed> {
  const { kind, message, pauseReason, retryAfter } = classifyFailure(error);
  if (pauseReason) {
    // Only a full account gets a time here, one day on. For other reasons null also wipes a time
    // left by an earlier failure.
    await states.update((state) =>
      state.copyWith({
        pauseReason,
        pauseDetail: message,
        lastErrorKind: kind,
        lastErrorText: message,
        consecutiveFailures: 0,
        nextRetryAtMs: pauseReason === 'quota' ? nowMs + quotaPauseMs : null,
      }),
    );
    AppLogger.w(`CloudBackup: paused (${pauseReason}): ${message}`);
    return new SyncFailed({ kind, message, willRetry: false, nextRetryAtMs: null, pauseReason });
  }

  // The count comes from the state inside the update, so two stored failures make this the third
  // and its wait fits. A pauseReason set earlier is left as it is.
  const { consecutiveFailures: failures, nextRetryAtMs } = await states.update((state) => {
    const count = state.consecutiveFailures + 1;
    return state.copyWith({
      lastErrorKind: kind,
      lastErrorText: message,
      consecutiveFailures: count,
      nextRetryAtMs: nowMs + backoffMs({ failures: count, retryAfter, random }),
    });
  });
  const seconds = Math.floor(((nextRetryAtMs ?? nowMs) - nowMs) / 1000);
  AppLogger.w(`CloudBackup: sync failed (${kind}: ${message}); retry #${failures} in ${seconds}s.`);
  if (kind === 'error' || kind === 'unknown') {
    AppLogger.d(`CloudBackup: ${callsOf(error)}`);
  }
  return new SyncFailed({ kind, message, willRetry: true, nextRetryAtMs, pauseReason: null });
}

/** Where it happened, without the error's text: that may quote a phrase. */
function callsOf(error: unknown): string {
  const lines = error instanceof Error ? (error.stack ?? '').split('\n') : [];
  // Only the indented "at" lines of the stack pass. The lines before them repeat the message.
  return lines.filter((line) => /^ +at /.test(line)).join('\n');
}
