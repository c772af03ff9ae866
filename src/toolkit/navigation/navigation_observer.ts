import type { Route } from './route';

/**
 * What happened to one page or overlay:
 *
 * - push: it came
 * - replace: it came in the place of another one, whose removal was told before
 * - pop: it was on top and was closed
 * - remove: it went in any other way
 * - top: the user deals with it now; told after the change that led to it
 */
export interface NavigationChange {
  readonly kind: 'push' | 'replace' | 'pop' | 'remove' | 'top';
  readonly route: Route;
}

export type NavigationObserver = (change: NavigationChange) => void;
