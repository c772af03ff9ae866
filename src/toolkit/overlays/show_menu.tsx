import type { ReactNode } from 'react';
import type { Route } from '../navigation/route';
import type { Router } from '../navigation/router';
import { MenuView } from './menu_view';

export interface MenuOptions {
  /** What a screen reader announces. */
  readonly label: string;
  /** Room between the control and the menu, in pixels; 8 when left out. */
  readonly gap?: number;
  /** Largest height in pixels; 320 when left out. */
  readonly maxHeight?: number;
}

/**
 * Opens a menu under a control and as wide as that; the items are buttons that the caller draws. Resolves with
 * what its route is closed with, or undefined after a tap outside.
 */
export function showMenu<T>(
  router: Router,
  anchor: Element,
  build: (route: Route<T>) => ReactNode,
  options: MenuOptions,
): Promise<T | undefined> {
  return router.present<T>({
    kind: 'menu',
    name: options.label,
    style: null,
    build: (route) => (
      <MenuView anchor={anchor} options={options}>
        {build(route)}
      </MenuView>
    ),
  }).result;
}
