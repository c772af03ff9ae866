import type { StateHolder } from './bloc';
import { useListenable } from './use_listenable';

/**
 * The part of the holder's state that a component draws; it renders again only when that part changes.
 *
 *     const isBusy = useBlocState(bloc, (state) => state.status === 'submitting');
 */
export function useBlocState<State, T>(holder: StateHolder<State>, select: (state: State) => T): T {
  return useListenable(holder, ({ state }) => select(state));
}
