import type { ReactNode } from 'react';
import type { Motion } from '../navigation/motion';
import type { Route } from '../navigation/route';
import type { Router } from '../navigation/router';
import { DialogView } from './dialog_view';

export interface DialogOptions {
  /** What a screen reader announces. */
  readonly label: string;
  /** Whether a tap outside closes it; true when left out. A system back closes it in any case. */
  readonly dismissible?: boolean;
  readonly barrierColor?: string;
  /** A short fade when left out. */
  readonly enter?: Motion;
  readonly exit?: Motion;
}

/** Opens a modal dialog in the middle. Resolves with what its route is closed with, or undefined. */
export function showDialog<T>(
  router: Router,
  build: (route: Route<T>) => ReactNode,
  options: DialogOptions,
): Promise<T | undefined> {
  return router.present<T>({
    kind: 'dialog',
    name: options.label,
    style: null,
    build: (route) => <DialogView options={options}>{build(route)}</DialogView>,
  }).result;
}
