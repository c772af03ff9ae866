import type { ReactNode } from 'react';
import { resolveAppEntry } from './app_entry';
import { FeatureFlags } from './config/feature_flags';
import { CoinType } from './core/coins/coin_type';
import { keyboardDismissObserver } from './core/navigation/keyboard_dismiss_observer';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { PlainPage } from './design_system/views/plain_page';
import { StartupSplash } from './design_system/views/startup_splash';
import { OpenWalletPage } from './features/home/presentation/open_wallet_page';
import { ComingLaterPage } from './features/onboarding/presentation/coming_later_page';
import { SelectNetworkPage } from './features/onboarding/presentation/select_network_page';
import { AppShell } from './features/shell/presentation/app_shell';
import { SwapTabPage } from './features/shell/presentation/swap_tab_page';
import { type PinGuard, pinBeforeAddingWallet, pinRequired } from './features/unlock/presentation/pin_guards';
import { UnlockPage } from './features/unlock/presentation/unlock_page';
import { comingLater } from './features/wallets/data/build_ffi_wallet';
import { sl } from './toolkit/locator';
import type { NavigationObserver } from './toolkit/navigation/navigation_observer';
import { atOnceStyle, inPlaceStyle, pushStyle, slideUpStyle } from './toolkit/navigation/page_style';
import type { PageDefinition, RouteDefinition, RouteMatch } from './toolkit/navigation/route_definition';
import type { RouteLocation } from './toolkit/navigation/route_location';
import { Router } from './toolkit/navigation/router';

const slideUp = () => slideUpStyle;
/** How the choice of networks comes when a wallet or the unlock screen opened it. */
const onboardingStyles = new Map([
  ['home', slideUpStyle],
  ['unlock', pushStyle],
]);
const openedFrom = ({ query }: RouteLocation) => onboardingStyles.get(query.get('from') ?? '') ?? null;

/** For a feature that isn't there yet: its place is known, and says its name. */
function plain(
  path: string,
  name: string,
  { guard = (page) => page, ...more }: Partial<PageDefinition> & { guard?: PinGuard } = {},
): PageDefinition {
  return { path, name, build: () => guard(<PlainPage title={name} />), ...more };
}

const coinFromQuery = ({ location }: RouteMatch) =>
  CoinType.byName(location.query.get('coin') ?? null) ?? CoinType.zano;

/** Behind the PIN, unless all there is to say is that wallets of this chain come later. */
function addingWallet(build: (coin: CoinType, match: RouteMatch) => Promise<ReactNode>) {
  return async (match: RouteMatch) => {
    const coin = coinFromQuery(match);
    const sentence = comingLater(coin);
    return sentence === null ? (
      pinBeforeAddingWallet(await build(coin, match))
    ) : (
      <ComingLaterPage coin={coin} sentence={sentence} />
    );
  };
}

const isInPlace = ({ location }: RouteMatch) => location.query.get('inPlace') === '1';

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
    build: ({ location }) => <SelectNetworkPage canDismiss={openedFrom(location) !== null} />,
    style: ({ location }) => openedFrom(location) ?? atOnceStyle,
  },
  {
    path: '/onboarding/create',
    name: 'create',
    build: addingWallet(async (coin, match) => {
      const { CreateWalletPage } = await import('./features/onboarding/presentation/create_wallet_page');
      return <CreateWalletPage coin={coin} inPlace={isInPlace(match)} />;
    }),
    style: (match) => (isInPlace(match) ? inPlaceStyle : pushStyle),
  },
  {
    path: '/onboarding/restore',
    name: 'restore',
    build: addingWallet(async (coin) => {
      const { RestoreWalletPage } = await import('./features/onboarding/presentation/restore_wallet_page');
      return <RestoreWalletPage coin={coin} />;
    }),
  },
  plain('/onboarding/cloud-restore', 'cloudRestore', { guard: pinBeforeAddingWallet }),
  plain('/onboarding/backup-restore', 'backupRestore', {
    redirect: () => '/onboarding/file-restore',
    style: slideUp,
  }),
  plain('/onboarding/file-restore', 'fileRestore', { guard: pinBeforeAddingWallet }),
  // Its code is never loaded late: what was open when the app locked would stay in sight until then.
  { path: '/unlock', name: 'unlock', build: () => <UnlockPage />, style: () => atOnceStyle },
  {
    name: 'shell',
    branches: [
      { path: '/', name: 'home', build: () => <OpenWalletPage /> },
      { path: '/network', name: 'network', build: () => <SelectNetworkPage /> },
      plain('/browser', 'browser'),
    ],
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
  {
    path: '/wallets',
    name: 'wallets',
    build: async (match) => {
      const { WalletsPage } = await import('./features/wallets/presentation/wallets_page');
      return <WalletsPage coin={coinFromQuery(match)} />;
    },
  },
  {
    path: '/settings/view-seed',
    name: 'viewSeed',
    build: async () => {
      const { ViewSeedPage } = await import('./features/seed_view/presentation/view_seed_page');
      return <ViewSeedPage />;
    },
  },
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
