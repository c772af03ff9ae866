import { configure, render } from '@testing-library/react';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';

// `getByTestId` finds what the app gives a key.
configure({ testIdAttribute: 'data-key' });

/** Draws an app of empty pages that stands at its home, for sheets to open over. */
export function showRouter(...furtherPaths: string[]): Router {
  const router = new Router({
    routes: ['/', ...furtherPaths].map((path) => ({ path, name: path, build: () => null })),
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
