import type { HistoryState } from './history_state';

/**
 * - none: all are there, or something else is being read
 * - ready: they may be asked for
 * - failed: the last read failed, so only the user asks again
 */
export type OlderRows = 'none' | 'ready' | 'loading' | 'failed';

export function olderRowsOf({ status, hasReachedEnd, failure }: HistoryState): OlderRows {
  if (status === 'loadingMore') {
    return 'loading';
  }
  if (status !== 'loaded' || hasReachedEnd) {
    return 'none';
  }
  return failure ? 'failed' : 'ready';
}
