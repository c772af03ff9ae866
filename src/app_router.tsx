/*
 * Defines the app's places and builds the router that moves between them. Most pages load their
 * code when opened; a redirect may send the user elsewhere first, and a guard wraps the page in a
 * check such as a PIN or a connection. Send and receive choose between two pages by the wallet's
 * coin each time they are built. An observer loads likely next pages ahead of time. The router
 * starts at the splash page, whose redirect finds the real beginning.
 */
import { resolveAppEntry } from './app_entry';
import { FeatureFlags } from './config/feature_flags';
import { showsCloud } from './core/backup/transport/shows_cloud';
import { offersDirectDeposit } from './core/direct_deposit/offers_direct_deposit';
import { AppRoutes } from './core/navigation/app_routes';
import { keyboardDismissObserver } from './core/navigation/keyboard_dismiss_observer';
import { offersPrivatePay } from './core/private_pay/offers_private_pay';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { PlainPage } from './design_system/views/plain_page';
import { StartupSplash } from './design_system/views/startup_splash';
import { AppShell } from './features/shell/presentation/app_shell';
import { sessionStakingWallet } from './features/staking/domain/session_staking_wallet';
import { pinBeforeAddingWallet, pinRequired } from './features/unlock/presentation/pin_guards';
import { UnlockPage } from './features/unlock/presentation/unlock_page';
import { type PageOptions, page } from './page';
import { sl } from './toolkit/locator';
import type { NavigationObserver } from './toolkit/navigation/navigation_observer';
import { atOnceStyle, inPlaceStyle, pushStyle, slideUpStyle } from './toolkit/navigation/page_style';
import type { PageDefinition, RouteDefinition } from './toolkit/navigation/route_definition';
import type { RouteLocation } from './toolkit/navigation/route_location';
import { Router } from './toolkit/navigation/router';
import { whenIdle } from './toolkit/when_idle';

const slideUp = () => slideUpStyle;
/** How the choice of networks comes when a wallet or the unlock screen opened it. */
const onboardingStyles = new Map([
  ['home', slideUpStyle],
  ['unlock', pushStyle],
]);
/**
 * "/onboarding?from=home" slides up and "?from=unlock" is pushed. Without "from", or with another
 * value, this is null and the page that asks falls back to appearing at once.
 */
const openedFrom = ({ query }: RouteLocation) => onboardingStyles.get(query.get('from') ?? '') ?? null;

/** For pages that are of no use without a connection. Those that show what is saved, such as the activity, stay in sight. */
const needsConnection: PageOptions['guard'] = (page, { OfflineGate }) => <OfflineGate>{page}</OfflineGate>;

/** Then there is nothing to choose from. */
const withoutCloud = () => (showsCloud() ? null : '/onboarding/file-restore');
/**
 * A redirect answers with the path to go to instead, or with null to stay. The flag is read at
 * each visit, so settings that load later still count.
 */
const withoutExchange = () => (FeatureFlags.enableSwap ? null : '/');
/** The page is one of MoonPay's, made for an order. */
const withoutRampOrder: PageOptions['redirect'] = ({ extra }) =>
  FeatureFlags.enableRamp && extra ? null : '/';
/**
 * Asked anew at each visit, because it depends on the wallet that is open at that moment.
 */
const withoutStaking = () => (sessionStakingWallet() ? null : '/');

/**
 * Shared by the onboarding page and the network tab: once one of them has loaded the module, the
 * other gets it without another download.
 */
const loadNetworkPage = () => import('./features/onboarding/presentation/select_network_page');
const onboardingPage = page('/onboarding', 'onboarding', loadNetworkPage, {
  style: ({ location }) => openedFrom(location) ?? atOnceStyle,
});
const networkPage = page('/network', 'network', loadNetworkPage);
const homePage = page('/', 'home', () => import('./features/home/presentation/page/wallet_home_page'));
/**
 * This page and the private one below share path, name and guard, so one route can stand for both.
 * A change to one of these has to be made in both.
 */
const ordinarySendPage = page('/send', 'send', () => import('./features/send/presentation/send_page'), {
  guard: needsConnection,
});
const privateSendPage = page(
  '/send',
  'send',
  () => import('./features/private_pay/presentation/private_pay_send_page'),
  { guard: needsConnection },
);
/** Of the wallet that is open, or will be in a moment. */
const coinOfNextPage = () => {
  // In a switch from one wallet to another, the old one may still be open here. The pending coin
  // goes first, or the page would be chosen for the wallet that is about to close.
  const { pendingSwitch, wallet } = sl.get(walletSessionManagerToken);
  return pendingSwitch.value?.coin ?? wallet?.coin ?? null;
};
/** Wallets that can't pay on other chains don't load what it takes. */
const sendPageOfWallet = () => (offersPrivatePay(coinOfNextPage()) ? privateSendPage : ordinarySendPage);
/**
 * Everything but the build comes from the ordinary page, its prefetch included. Whoever wants the
 * right code early must therefore ask sendPageOfWallet() and not this definition.
 */
const sendPage: PageDefinition = {
  ...ordinarySendPage,
  // Chosen at each build and not when the routes are made, since no wallet is open at that time
  // and the coin may change later.
  build: (match) => sendPageOfWallet().build(match),
};
/**
 * The flag is read when the code is asked for, not when this module loads. With the ramp off, its
 * code is not fetched for this page.
 */
const loadSwapPage = () =>
  FeatureFlags.enableRamp
    ? import('./features/ramp/presentation/swap_with_ramp_page')
    : import('./features/swap/presentation/swap_tab_page');
const swapPage = page('/swap', 'swap', loadSwapPage, { guard: needsConnection, redirect: withoutExchange });
/**
 * The gate gets a setting of its own here because this page is a tab of the shell and has the tab
 * bar beneath it, unlike the pages that use the common guard.
 */
const browserPage = page(
  '/browser',
  'browser',
  () => import('./features/browser/presentation/start/browser_start_page'),
  { guard: (page, { OfflineGate }) => <OfflineGate overTabBar>{page}</OfflineGate> },
);

const receivePage = page('/receive', 'receive', () => import('./features/receive/presentation/receive_page'));
const depositReceivePage = page(
  '/receive',
  'receive',
  () => import('./features/direct_deposit/presentation/direct_deposit_receive_page'),
);
/**
 * The same choice as for sending: both pages have one path and name, and the route below replaces
 * the build alone.
 */
const receivePageOfWallet = () => (offersDirectDeposit(coinOfNextPage()) ? depositReceivePage : receivePage);

/**
 * The names matter as much as the paths: the prefetching below recognizes pages by them. A segment
 * such as ":assetId" stands for any value, so "/asset/abc" opens the asset page with "abc" as its
 * id.
 */
const routes: readonly RouteDefinition[] = [
  {
    path: '/splash',
    name: 'splash',
    // Seen only while the redirect is pending, as that has to read the storage first. Its answer
    // is "/unlock" or "/onboarding" and not null, so nobody stays on this page.
    build: () => <StartupSplash />,
    redirect: resolveAppEntry,
    style: () => atOnceStyle,
  },
  onboardingPage,
  page(
    '/onboarding/create',
    'create',
    () => import('./features/onboarding/presentation/create_wallet_page'),
    {
      guard: pinBeforeAddingWallet,
      // The same page can replace what is shown without a movement or be pushed like others; the
      // location decides, so whoever links here makes the choice.
      style: ({ location }) => (AppRoutes.isInPlace(location) ? inPlaceStyle : pushStyle),
    },
  ),
  page(
    '/onboarding/restore',
    'restore',
    () => import('./features/onboarding/presentation/restore_wallet_page'),
    {
      guard: pinBeforeAddingWallet,
    },
  ),
  page(
    '/onboarding/cloud-restore',
    'cloudRestore',
    () => import('./features/restore/presentation/cloud_restore_page'),
    { guard: pinBeforeAddingWallet },
  ),
  page(
    '/onboarding/backup-restore',
    'backupRestore',
    () => import('./features/backup_files/presentation/manager/restore_backup_page'),
    { redirect: withoutCloud, style: slideUp },
  ),
  page(
    '/onboarding/file-restore',
    'fileRestore',
    () => import('./features/backup_files/presentation/open/file_restore_page'),
    { guard: pinBeforeAddingWallet },
  ),
  // Its code is never loaded late: what was open when the app locked would stay in sight until then.
  { path: '/unlock', name: 'unlock', build: () => <UnlockPage />, style: () => atOnceStyle },
  {
    name: 'shell',
    branches: [homePage, networkPage, browserPage],
    // One frame is drawn around the three branches, the home, network and browser tabs. Pages
    // outside this entry are shown without it.
    buildFrame: (frame) => <AppShell {...frame} />,
  },
  page('/settings', 'settings', () => import('./features/settings/presentation/settings_page')),
  sendPage,
  { ...receivePage, build: (match) => receivePageOfWallet().build(match) },
  swapPage,
  page(
    '/swap/history',
    'swapHistory',
    () => import('./features/swap/presentation/history/swap_history_page'),
    { guard: needsConnection, redirect: withoutExchange },
  ),
  page('/moonpay', 'moonPay', () => import('./features/ramp/provider_page/moon_pay_widget_page'), {
    guard: needsConnection,
    redirect: withoutRampOrder,
    style: slideUp,
  }),
  page(
    '/browser/view',
    'browserView',
    () => import('./features/browser/presentation/view/browser_view_page'),
    { guard: needsConnection },
  ),
  page(
    '/asset/:assetId',
    'assetDetail',
    () => import('./features/home/presentation/asset_detail/asset_detail_page'),
    { guard: needsConnection },
  ),
  page('/staking', 'staking', () => import('./features/staking/presentation/positions/staking_page'), {
    guard: needsConnection,
    redirect: withoutStaking,
  }),
  page(
    '/staking/new',
    'stakeNew',
    () => import('./features/staking/presentation/stake_flow/stake_flow_page'),
    {
      guard: needsConnection,
      redirect: withoutStaking,
    },
  ),
  page('/settings/node', 'nodePicker', () => import('./features/node_picker/presentation/node_picker_page'), {
    guard: pinRequired,
  }),
  page('/wallets', 'wallets', () => import('./features/wallets/presentation/wallets_page')),
  page('/settings/view-seed', 'viewSeed', () => import('./features/seed_view/presentation/view_seed_page')),
  page(
    '/settings/shared-notes',
    'sharedNotes',
    () => import('./features/shared_notes/presentation/shared_notes_settings_page'),
  ),
  page(
    '/settings/cloud-backup',
    'cloudBackup',
    () => import('./features/cloud_backup/presentation/cloud_backup_settings_page'),
    { guard: pinRequired },
  ),
  page(
    '/settings/backup',
    'backupManager',
    () => import('./features/backup_files/presentation/manager/backup_manager_page'),
    { guard: pinRequired },
  ),
  page(
    '/settings/backup/save',
    'backupSave',
    () => import('./features/backup_files/presentation/manager/save_backup_page'),
    { style: slideUp },
  ),
  page(
    '/settings/backup/file',
    'backupFile',
    () => import('./features/backup_files/presentation/create/create_backup_file_page'),
  ),
  page(
    '/settings/security',
    'security',
    () => import('./features/security/presentation/security_settings_page'),
  ),
  page(
    '/settings/connected-sites',
    'connectedSites',
    () => import('./features/dapps/presentation/sites/connected_sites_page'),
  ),
  page(
    '/settings/security/change-pin',
    'changePin',
    () => import('./features/security/presentation/change_pin_page'),
  ),
  page(
    '/settings/security/duress',
    'duress',
    () => import('./features/duress/presentation/manage/duress_page'),
    { guard: pinRequired },
  ),
  page(
    '/settings/security/duress/setup',
    'duressSetup',
    () => import('./features/duress/presentation/setup/duress_setup_page'),
    { guard: pinRequired },
  ),
  page(
    '/manage-assets',
    'manageAssets',
    () => import('./features/home/presentation/tokens/manage_assets_page'),
    { guard: needsConnection },
  ),
  page('/history', 'history', () => import('./features/history/presentation/history_page')),
  page(
    '/history/tx/:txId',
    'transactionDetail',
    () => import('./features/transaction_detail/presentation/transaction_detail_page'),
  ),
  page('/contacts', 'contacts', () => import('./features/contacts/presentation/contacts_page'), {
    guard: pinRequired,
  }),
];

/**
 * Route names, not paths: a renamed route that is not renamed here would silently lose its
 * prefetching.
 */
const beforeHome = new Set(['unlock', 'create', 'restore']);

/**
 * The home page's code comes while the PIN is typed, so that it slows neither the start nor the unlock. That of
 * onboarding comes too: some locks lead there, and then nothing may stay in sight until it is loaded. Those of the pages
 * with the most parts, "Send" and "Swap", come while the home page is looked at, and that of the wallets' tab, which would be
 * empty at first.
 */
const prefetchPages: NavigationObserver = ({ route }) => {
  if (beforeHome.has(route.spec.name)) {
    // Nobody waits for these loads: a page that is opened before its code has come loads it in the
    // ordinary way.
    whenIdle(() => [homePage, onboardingPage].forEach(({ prefetch }) => void prefetch()));
  } else if (route.spec.shell) {
    // The wallet is asked for inside the idle callback, not at the navigation itself, so a switch
    // that began in the meantime still decides which send page is loaded.
    whenIdle(() => {
      sendPageOfWallet().prefetch();
      networkPage.prefetch();
      // With swaps off, the page redirects home and its code would be fetched for nothing.
      if (FeatureFlags.enableSwap) {
        swapPage.prefetch();
      }
    });
  }
};

/** Every place in the app. It always begins at "/splash", whatever address the page was opened with. */
export function createAppRouter(observers: readonly NavigationObserver[] = []): Router {
  const router = new Router({
    routes,
    // For locations that match none of the routes, such as a mistyped address: a plain page names
    // the location.
    buildError: (location) => <PlainPage title={`Route not found: ${location}`} />,
    observers: [keyboardDismissObserver, prefetchPages, ...observers],
  });
  // The router is returned while the splash page's redirect is still at work. Callers that need
  // the first real page have to wait until the location changes to "/unlock" or "/onboarding".
  router.go('/splash');
  return router;
}
