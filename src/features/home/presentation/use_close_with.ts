import { useEffect } from 'react';
import type { StateHolder } from '#/toolkit/bloc';
import { useRoute } from '#/toolkit/navigation/use_route';

/** Closes a sheet together with the state holder that it shows: another wallet is open then. */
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
