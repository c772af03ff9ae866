import { configure, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { RootView } from '../root_view';
import { Router } from '../router';
import { RouterContext } from '../use_router';

// `getByTestId` finds what the app gives a key.
configure({ testIdAttribute: 'data-key' });

/** Draws an app of these pages, each at its path, that stands at "/". */
export function showPages(pages: Readonly<Record<string, () => ReactNode>>): Router {
  const router = new Router({
    routes: Object.entries(pages).map(([path, build]) => ({ path, name: path, build })),
    buildError: () => null,
  });
  router.go('/');
  render(
    <RouterContext value={router}>
      <RootView />
    </RouterContext>,
  );
  return router;
}
