import { createContext, useContext } from 'react';
import { useListenable } from '../use_listenable';
import type { Route } from './route';
import { useRouter } from './use_router';

export const RouteContext = createContext<Route | null>(null);

/** The page or overlay that the component belongs to; `T` is what it is closed with. */
export function useRoute<T = unknown>(): Route<T> {
  const route = useContext(RouteContext);
  if (!route) {
    throw new Error('This component is in no route');
  }
  return route as Route<T>;
}

/** Whether nothing lies above the component's route; follows changes. */
export function useIsTopRoute(): boolean {
  const route = useRoute();
  return useListenable(useRouter(), () => route.isTop);
}
