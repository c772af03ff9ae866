import { useCallback, useRef, useSyncExternalStore } from 'react';
import type { Listenable } from './change_notifier';
import { equalsInFull } from './equality';

/**
 * What `read` gives now; the component renders again when a change makes it give something else.
 *
 *     const wallet = useListenable(session, ({ wallet }) => wallet);
 */
export function useListenable<L extends Listenable, T>(listenable: L, read: (listenable: L) => T): T {
  const last = useRef<{ readonly value: T } | null>(null);
  const subscribe = useCallback((onChange: () => void) => listenable.addListener(onChange), [listenable]);
  return useSyncExternalStore(subscribe, () => {
    const value = read(listenable);
    // An equal value keeps its identity: React compares by that, and `read` may build a new list each time.
    if (!last.current || !equalsInFull(last.current.value, value)) {
      last.current = { value };
    }
    return last.current.value;
  });
}
