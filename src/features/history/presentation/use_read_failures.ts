/*
 * Remembers in one piece of state the last history state seen and the read failures derived from
 * it, so that each new state is folded in once.
 */
import { useState } from 'react';
import type { HistoryState } from './history_state';
import { followFailures, type ReadFailures } from './read_failures';

export function useReadFailures(state: HistoryState): ReadFailures {
  const [seen, setSeen] = useState({
    state,
    failures: { newest: state.failure, older: null } as ReadFailures,
  });
  if (seen.state === state) {
    return seen.failures;
  }
  const failures = followFailures(seen.failures, seen.state, state);
  // Set while rendering: React renders again at once, finds this state already seen and returns
  // above.
  setSeen({ state, failures });
  return failures;
}
