/*
 * Turns the router's list of routes into a stack of drawn layers, and keeps the listeners for
 * keys, presses and system back running while it is mounted. A changed list goes through
 * followRoutes into the layers, which also carry the phase of each motion. Every layer gets its
 * route and its motion through contexts, and the end of a motion comes back through endMotion into
 * the same state.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useListenable } from '../use_listenable';
import { noteEarlyDigits } from './early_digits';
import { followKeys } from './follow_keys';
import { joinTabEnds } from './join_tab_ends';
import { endMotion, followRoutes, type Layer, lowestSeen } from './layers';
import { makeMissedClicks } from './missed_clicks';
import { followPresses } from './press_cover';
import { noteRealKeys } from './real_keys';
import styles from './root_view.module.css';
import type { Route } from './route';
import { RouteView } from './route_view';
import { stopSecondKeys } from './stop_second_keys';
import { listenForSystemBack } from './system_back';
import { RouteContext } from './use_route';
import { LayerMotionContext } from './use_route_motion';
import { useRouter } from './use_router';

/**
 * Kept in one state, so that the layers always belong to the list they were worked out from.
 */
interface Drawn {
  readonly routes: readonly Route[];
  readonly layers: readonly Layer[];
}

/**
 * Draws all pages and overlays of the router and hears the user's wish to go back. Fills its parent. The children
 * lie over the pages and below the sheets and alerts that are open on the last one.
 */
export function RootView({ children }: { children?: ReactNode }) {
  const router = useRouter();
  const routes = useListenable(router, () => router.routes);
  const [drawn, setDrawn] = useState<Drawn>({ routes: [], layers: [] });
  // Setting state while drawing makes React start over before it draws the children, so no
  // outdated layers appear. The comparison is by identity: a new array on every draw would never
  // settle.
  if (drawn.routes !== routes) {
    setDrawn({ routes, layers: followRoutes(drawn.layers, routes) });
  }
  useEffect(() => listenForSystemBack(() => router.maybePop()), [router]);
  // These don't depend on the router and start once. What each returns is its cleanup, as with
  // noteRealKeys, which drops its window listeners.
  useEffect(followPresses, []);
  useEffect(stopSecondKeys, []);
  useEffect(makeMissedClicks, []);
  useEffect(followKeys, []);
  useEffect(joinTabEnds, []);
  useEffect(noteEarlyDigits, []);
  useEffect(noteRealKeys, []);

  // Works on the latest state, since other routes may have changed or ended by the time a motion
  // ends.
  const end = (route: Route) =>
    setDrawn((now) => ({ routes: now.routes, layers: endMotion(now.layers, route) }));
  const lowest = lowestSeen(drawn.layers);
  // With page, page, overlay this is 1, so only index 2 lies over the pages. Without a page it is
  // -1, and every layer does.
  const lastPage = drawn.layers.findLastIndex(({ route }) => route.spec.kind === 'page');
  return (
    <div className={styles.layer}>
      {drawn.layers.map(({ route, phase }, index) => (
        <RouteContext key={route.id} value={route}>
          <LayerMotionContext value={{ phase, end: () => end(route) }}>
            <RouteView
              isHidden={index < lowest}
              isLeaving={phase === 'leaving'}
              isOverPages={index > lastPage}
            />
          </LayerMotionContext>
        </RouteContext>
      ))}
      {children}
    </div>
  );
}
