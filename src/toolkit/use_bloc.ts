import { useInsertionEffect, useLayoutEffect, useRef } from 'react';
import type { Cancel } from './cancel';
import { startTimer } from './timers';

/** More than React ever takes from a component's first render until it stands in the page. */
const longestMountMs = 10_000;

interface Owned<Holder> {
  readonly holder: Holder;
  isStarted: boolean;
  /** Calls off the planned closing. */
  keep: Cancel;
}

/**
 * A state holder that belongs to the component: made for its first render, closed when it goes away. Events that
 * start the holder's work go into `start`, which runs when all listeners of the component and its children stand.
 *
 *     const bloc = useBloc(() => sl.get(sendBlocToken), (bloc) => bloc.add(new SendStarted()));
 *
 * Another wallet needs another holder: give the component a `key`.
 */
export function useBloc<Holder extends { close(): void }>(
  create: () => Holder,
  start?: (holder: Holder) => void,
): Holder {
  const owned = useRef<Owned<Holder> | null>(null);
  owned.current ??= own(create());
  const current = owned.current;

  // The other kinds of effect also end while the component is hidden, and once for trial in strict mode. This one
  // ends when it goes, or for a moment when its code is reloaded.
  useInsertionEffect(() => {
    current.keep();
    return () => {
      let isGone = true;
      current.keep = () => {
        isGone = false;
      };
      queueMicrotask(() => isGone && current.holder.close());
    };
  }, [current]);

  useLayoutEffect(() => {
    if (!current.isStarted) {
      current.isStarted = true;
      start?.(current.holder);
    }
  });
  return current.holder;
}

/**
 * React throws a first render away when a child has yet to load or something urgent comes between, and begins
 * again with another holder. Nobody else would close the one before.
 */
function own<Holder extends { close(): void }>(holder: Holder): Owned<Holder> {
  return { holder, isStarted: false, keep: startTimer(longestMountMs, () => holder.close()) };
}
