import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';

/** Closes the page with all that lies above it. Nothing happens when it has gone already. */
export function leaveBrowser(router: Router, page: Route): void {
  const place = router.routes.indexOf(page);
  if (place >= 0) {
    for (const route of router.routes.slice(place).toReversed()) {
      if (route.spec.kind !== 'barrier') {
        route.close();
      }
    }
  }
}
