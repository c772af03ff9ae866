import type { Route } from './route';

/**
 * Hears of every route that comes or goes, in the branches of a shell too, and of overlays as well as pages.
 * `previous` is the next one below in the same stack.
 */
export interface NavigationObserver {
  didPush?(route: Route, previous: Route | null): void;
  didPop?(route: Route, previous: Route | null): void;
  /** Taken away without a result: from between others, or because the whole location changed. */
  didRemove?(route: Route, previous: Route | null): void;
  didReplace?(route: Route, old: Route): void;
  /** The one route that the user deals with is another one now. */
  didChangeTop?(top: Route, previousTop: Route | null): void;
}
