import { coverScreen } from './press_cover';
import type { Route } from './route';

/** Closes a question that needs no answer any more. Whoever is about to press it would press what lies below. */
export function withdrawRoute(route: Pick<Route, 'close' | 'isTop'>): void {
  if (route.isTop) {
    coverScreen();
  }
  route.close();
}
