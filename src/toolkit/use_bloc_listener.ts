import { useEffectEvent, useInsertionEffect } from 'react';
import type { StateHolder } from './bloc';

/**
 * Calls `onState` once for every state that the holder emits while the component is there, also for those that
 * React never draws because a later one came too soon. For what happens once:
 *
 *     useBlocListener(bloc, (state, previous) => {
 *       if (state.status === 'unlocked' && previous.status !== 'unlocked') {
 *         onUnlocked();
 *       }
 *     });
 */
export function useBlocListener<State>(
  holder: StateHolder<State>,
  onState: (state: State, previous: State) => void,
): void {
  const call = useEffectEvent(onState);
  // The other kinds of effect end and start again while the component stays (hidden trees, strict mode) and would
  // miss states in between.
  useInsertionEffect(() => {
    let previous = holder.state;
    return holder.stream.listen((state) => {
      const before = previous;
      previous = state;
      call(state, before);
    });
  }, [holder]);
}
