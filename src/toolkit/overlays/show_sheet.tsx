import type { ReactNode } from 'react';
import type { Route } from '../navigation/route';
import type { Router } from '../navigation/router';
import { SheetView } from './sheet_view';

export interface SheetOptions {
  /** What a screen reader announces. */
  readonly label: string;
  /** Whether a tap outside closes it; true when left out. A system back closes it in any case. */
  readonly dismissible?: boolean;
  /** True when left out. */
  readonly draggable?: boolean;
  readonly dragHandle?: boolean;
  /** Largest share of the screen's height; the safe area above stays free in any case. */
  readonly maxHeight?: number;
  /** Makes the sheet as high as the user drags it, whatever it holds. */
  readonly sizes?: SheetSizes;
  /** No panel of its own: the content draws it. */
  readonly transparent?: boolean;
}

/** Shares of the screen's height. Dragged below `min`, the sheet closes. */
export interface SheetSizes {
  readonly initial: number;
  readonly min: number;
  readonly max: number;
}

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
