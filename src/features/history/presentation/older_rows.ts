import type { HistoryState } from './history_state';
import type { ReadFailures } from './read_failures';

/**
 * - none: all are there, or something else is being read
 * - ready: they may be asked for
 * - failed: the last read failed, so only the user asks again, or the next good refresh
 */
export type OlderRows = 'none' | 'ready' | 'loading' | 'failed';

export function olderRowsOf({ status, hasReachedEnd }: HistoryState, failures: ReadFailures): OlderRows {
  if (status === 'loadingMore') {
    return 'loading';
  }
  if (hasReachedEnd) {
    return 'none';
  }
  if (failures.older) {
    return 'failed';
  }
  return status === 'loaded' ? 'ready' : 'none';
}
