import type { ReactNode } from 'react';
import type { Route } from '../navigation/route';
import type { Router } from '../navigation/router';
import { DialogView } from './dialog_view';

export interface DialogOptions {
  /** What a screen reader announces. */
  readonly label: string;
  /** Whether a tap outside closes it; true when left out. A system back closes it in any case. */
  readonly dismissible?: boolean;
}

/** Opens a modal dialog in the middle. Resolves with what its route is closed with, or null. */
export function showDialog<T>(
  router: Router,
  build: (route: Route<T>) => ReactNode,
  { label, dismissible = true }: DialogOptions,
): Promise<T | null> {
  return router.present<T>({
    kind: 'overlay',
    name: label,
    build: (route) => (
      <DialogView label={label} dismissible={dismissible}>
        {build(route)}
      </DialogView>
    ),
  }).result;
}
