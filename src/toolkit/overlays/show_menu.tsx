import type { ReactNode } from 'react';
import type { Route } from '../navigation/route';
import type { Router } from '../navigation/router';
import { MenuView } from './menu_view';

/**
 * Opens a menu under a control and as wide as that. `build` draws the items: buttons with the role "menuitem".
 * Resolves with what the menu's route is closed with, or null after a tap outside.
 */
export function showMenu<T>(
  router: Router,
  anchor: Element,
  build: (route: Route<T>) => ReactNode,
  label: string,
): Promise<T | null> {
  return router.present<T>({
    kind: 'overlay',
    name: label,
    build: (route) => (
      <MenuView anchor={anchor} label={label}>
        {build(route)}
      </MenuView>
    ),
  }).result;
}
