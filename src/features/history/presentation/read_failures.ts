import type { Failure } from '#/core/error/failures';
import type { HistoryState } from './history_state';

/** What the last reads of either end of the list failed with; null where the last one was good. */
export interface ReadFailures {
  readonly newest: Failure | null;
  readonly older: Failure | null;
}

/**
 * Takes in what the state says now. The state forgets a failure as soon as the next read begins; for the user it holds
 * until that read has an answer.
 */
export function followFailures(last: ReadFailures, before: HistoryState, now: HistoryState): ReadFailures {
  const { status, failure } = now;
  const hasReadEnded = before.status !== status || before.failure !== failure;
  if (!hasReadEnded || (status !== 'loaded' && status !== 'error')) {
    return last;
  }
  if (before.status === 'loadingMore') {
    return { ...last, older: failure };
  }
  // A good read is the moment to try the older rows again.
  return { newest: failure, older: failure && last.older };
}
