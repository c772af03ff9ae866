import { useEffect } from 'react';
import type { StateHolder } from '../bloc';
import { useRoute } from './use_route';

/** Closes a sheet or page together with the state holder that it shows: another wallet is open then. */
export function useCloseWith<State>(holder: StateHolder<State>): void {
  const route = useRoute();
  useEffect(
    () =>
      holder.stream.listen(
        () => {},
        () => route.close(),
      ),
    [holder, route],
  );
}
