import { StartupSplash } from './design_system/views/startup_splash';
import { WelcomePage } from './features/onboarding/presentation/welcome_page';
import { inPlaceStyle } from './toolkit/navigation/page_style';
import { Router } from './toolkit/navigation/router';

/** Every place in the app. It always begins at "/splash", whatever address the page was opened with. */
export function createAppRouter(): Router {
  const router = new Router({
    routes: [
      { path: '/splash', name: 'splash', build: () => <StartupSplash />, redirect: resolveAppEntry },
      { path: '/onboarding', name: 'onboarding', build: () => <WelcomePage />, style: () => inPlaceStyle },
    ],
    buildError: ({ path }) => <p>There is no page at {path}.</p>,
  });
  router.go('/splash');
  return router;
}

const resolveAppEntry = () => '/onboarding';
