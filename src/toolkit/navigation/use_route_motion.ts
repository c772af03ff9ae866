import { useEffectEvent, useLayoutEffect } from 'react';
import type { Route } from './route';
import type { RoutePhase } from './route_stack';
import { useRouter } from './use_router';

type Move = () => Promise<unknown> | null | undefined;

/** Moves a route in and out as its phase asks, and tells the router when it has arrived or is out of sight. */
export function useRouteMotion(route: Route, phase: RoutePhase, moveIn: Move, moveOut: Move): void {
  const router = useRouter();
  const start = useEffectEvent(() => {
    if (phase === 'entering') {
      return moveIn();
    }
    return phase === 'leaving' ? moveOut() : null;
  });

  useLayoutEffect(() => {
    let isCurrent = true;
    void start()?.then(() => isCurrent && router.endMotion(route, phase));
    return () => {
      isCurrent = false;
    };
  }, [router, route, phase]);
}
