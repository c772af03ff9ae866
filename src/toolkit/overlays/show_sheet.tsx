import type { ReactNode } from 'react';
import type { Route } from '../navigation/route';
import type { Router } from '../navigation/router';
import type { SheetOptions } from './sheet_options';
import { SheetView } from './sheet_view';

/**
 * Opens a modal sheet at the bottom edge. Resolves with what its route is closed with, or null when it is
 * dismissed. `usePopScope` inside refuses taps outside, drags and system back for a while.
 */
export function showSheet<T>(
  router: Router,
  build: (route: Route<T>) => ReactNode,
  options: SheetOptions,
): Promise<T | null> {
  return router.present<T>({
    kind: 'overlay',
    name: options.label,
    build: (route) => <SheetView options={options}>{build(route)}</SheetView>,
  }).result;
}
