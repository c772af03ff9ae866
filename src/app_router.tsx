import { resolveAppEntry } from './app_entry';
import { FeatureFlags } from './config/feature_flags';
import { keyboardDismissObserver } from './core/navigation/keyboard_dismiss_observer';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { PlainPage } from './design_system/views/plain_page';
import { StartupSplash } from './design_system/views/startup_splash';
import { WelcomePage } from './features/onboarding/presentation/welcome_page';
import { AppShell } from './features/shell/presentation/app_shell';
import { SwapTabPage } from './features/shell/presentation/swap_tab_page';
import { type PinGuard, pinBeforeAddingWallet, pinRequired } from './features/unlock/presentation/pin_guards';
import { sl } from './toolkit/locator';
import type { NavigationObserver } from './toolkit/navigation/navigation_observer';
import { atOnceStyle, inPlaceStyle, pushStyle, slideUpStyle } from './toolkit/navigation/page_style';
import type { PageDefinition, RouteDefinition } from './toolkit/navigation/route_definition';
import { Router } from './toolkit/navigation/router';

const slideUp = () => slideUpStyle;
/** By where it was opened from. */
const onboardingStyles = new Map([
  ['home', slideUpStyle],
  ['unlock', pushStyle],
]);

/** For a feature that isn't there yet: its place is known, and says its name. */
function plain(
  path: string,
  name: string,
  { guard = (page) => page, ...more }: Partial<PageDefinition> & { guard?: PinGuard } = {},
): PageDefinition {
  return { path, name, build: () => guard(<PlainPage title={name} />), ...more };
}

const withoutExchange = () => (FeatureFlags.enableSwap ? null : '/');
const withoutStaking = () => {
  const { wallet } = sl.get(walletSessionManagerToken);
  return wallet && FeatureFlags.nativeStakingFor(wallet.coin) ? null : '/';
};

const routes: readonly RouteDefinition[] = [
  {
    path: '/splash',
    name: 'splash',
    build: () => <StartupSplash />,
    redirect: resolveAppEntry,
    style: () => atOnceStyle,
  },
  {
    path: '/onboarding',
    name: 'onboarding',
    build: () => <WelcomePage />,
    style: ({ location }) => onboardingStyles.get(location.query.get('from') ?? '') ?? atOnceStyle,
  },
  plain('/onboarding/create', 'create', {
    guard: pinBeforeAddingWallet,
    style: ({ location }) => (location.query.get('inPlace') === '1' ? inPlaceStyle : pushStyle),
  }),
  plain('/onboarding/restore', 'restore', { guard: pinBeforeAddingWallet }),
  plain('/onboarding/cloud-restore', 'cloudRestore', { guard: pinBeforeAddingWallet }),
  plain('/onboarding/backup-restore', 'backupRestore', {
    redirect: () => '/onboarding/file-restore',
    style: slideUp,
  }),
  plain('/onboarding/file-restore', 'fileRestore', { guard: pinBeforeAddingWallet }),
  // Its code is never loaded late: what was open when the app locked would stay in sight until then.
  plain('/unlock', 'unlock', { style: () => atOnceStyle }),
  {
    name: 'shell',
    branches: [plain('/', 'home'), plain('/network', 'network'), plain('/browser', 'browser')],
    buildFrame: (frame) => <AppShell {...frame} />,
  },
  plain('/settings', 'settings'),
  plain('/send', 'send'),
  plain('/receive', 'receive'),
  {
    path: '/swap',
    name: 'swap',
    build: ({ location: { query } }) => {
      const mode = query.get('mode');
      return (
        <SwapTabPage
          mode={mode === 'buy' || mode === 'sell' ? mode : 'swap'}
          asset={query.get('asset') ?? null}
        />
      );
    },
    redirect: withoutExchange,
  },
  plain('/swap/history', 'swapHistory', { redirect: withoutExchange }),
  // The ramp is not offered in this version.
  plain('/moonpay', 'moonPay', { redirect: () => '/', style: slideUp }),
  plain('/browser/view', 'browserView'),
  plain('/asset/:assetId', 'assetDetail'),
  plain('/staking', 'staking', { redirect: withoutStaking }),
  plain('/staking/new', 'stakeNew', { redirect: withoutStaking }),
  plain('/settings/node', 'nodePicker', { guard: pinRequired }),
  plain('/wallets', 'wallets'),
  plain('/settings/view-seed', 'viewSeed'),
  plain('/settings/shared-notes', 'sharedNotes'),
  plain('/settings/cloud-backup', 'cloudBackup', { guard: pinRequired }),
  plain('/settings/backup', 'backupManager', { guard: pinRequired }),
  plain('/settings/backup/save', 'backupSave', { style: slideUp }),
  plain('/settings/backup/file', 'backupFile'),
  plain('/settings/security', 'security'),
  plain('/settings/connected-sites', 'connectedSites'),
  plain('/settings/security/change-pin', 'changePin'),
  plain('/settings/security/duress', 'duress', { guard: pinRequired }),
  plain('/settings/security/duress/setup', 'duressSetup', { guard: pinRequired }),
  plain('/manage-assets', 'manageAssets'),
  plain('/history', 'history'),
  plain('/history/tx/:txId', 'transactionDetail'),
  plain('/contacts', 'contacts', { guard: pinRequired }),
];

/** Every place in the app. It always begins at "/splash", whatever address the page was opened with. */
export function createAppRouter(observers: readonly NavigationObserver[] = []): Router {
  const router = new Router({
    routes,
    buildError: (location) => <PlainPage title={`Route not found: ${location}`} />,
    observers: [keyboardDismissObserver, ...observers],
  });
  router.go('/splash');
  return router;
}
