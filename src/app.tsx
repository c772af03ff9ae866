import { RootView } from './toolkit/navigation/root_view';
import type { Router } from './toolkit/navigation/router';
import { RouterContext } from './toolkit/navigation/use_router';

/** The root view; it lives as long as the page. */
export function VuvuDidodiDur({ router }: { router: Router }) {
  return (
    <RouterContext value={router}>
      <RootView />
    </RouterContext>
  );
}
