import { useEffect, useReducer } from 'react';
import { useIsTopRoute } from './navigation/use_route';
import { startPeriodicTimer } from './timers';

/** The time at each render; those come each second, or as told, while something counts and nothing lies over it. */
export function useNow(isCounting: boolean, tickMs = 1_000): Date {
  const isTicking = useIsTopRoute() && isCounting;
  const [, tick] = useReducer((count: number) => count + 1, 0);
  useEffect(() => (isTicking ? startPeriodicTimer(tickMs, tick) : undefined), [isTicking, tickMs]);
  return new Date();
}
