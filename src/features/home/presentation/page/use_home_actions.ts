/*
 * Makes the functions that the home view calls. Some add an event to the home's bloc, some push a
 * route, and some load the sheets on demand and show one. Pages that can change the wallet are
 * awaited, so that a refresh follows them. A scan joins two of these ways: only when it has stored
 * a recipient does the send page open.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { AppRoutes } from '#/core/navigation/app_routes';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import type { AliasController } from '#/features/aliases/presentation/alias_controller';
import { openAliasClaim } from '#/features/aliases/presentation/open_alias_claim';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { storeAside } from '../../domain/store_aside';
import type { WalletHomeBloc } from '../wallet_home_bloc';
import {
  WalletHomeAssetsReordered,
  WalletHomeLoadRequested,
  WalletHomeMigrationStepRequested,
  WalletHomeRefreshed,
  WalletHomeShieldRequested,
  WalletHomeShieldSnoozed,
} from '../wallet_home_event';
import type { HomeActions } from './home_view';
import { resyncHome } from './resync_home';
import { scanRecipient } from './scan_recipient';

interface HomeOptions {
  readonly walletId: string;
  readonly aliases: AliasController;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  readonly toggleHidden: () => void;
  readonly retryConnection: () => void;
}

/** What the user can do on the home, and where it leads. */
export function useHomeActions(
  home: WalletHomeBloc,
  { walletId, aliases, hidden: hideAmounts, toggleHidden, retryConnection }: HomeOptions,
): HomeActions {
  const router = useRouter();
  const open = (location: string) => void router.push(location);
  /** A second tap, while the sheets are being loaded, opens no second one. */
  const openSheet = async (show: (sheets: typeof import('./home_sheets')) => Promise<void>) => {
    // Both taps of a quick pair note the same route here. The first to get its sheets puts one on
    // top, so the second then finds another route there and gives up. The same check stops a sheet
    // from opening over a page to which the user has gone during the import.
    const top = router.routes.at(-1);
    const sheets = await import('./home_sheets');
    if (top === router.routes.at(-1)) {
      await show(sheets);
    }
  };
  /** For pages that change what the wallet holds or hides. */
  const openAndRefresh = async (location: string) => {
    await router.push(location);
    // Waits for the push to settle, so that the home is read after the page has done its work. It
    // is asked to do so without a sync first.
    home.add(new WalletHomeRefreshed({ syncFirst: false }));
  };
  const send = () => openAndRefresh('/send');
  const scan = async () => {
    // A home that closes during the scan counts as no longer wanting the recipient, so neither the
    // target is set nor the send page opened.
    if (await scanRecipient(router, () => !home.isClosed)) {
      await send();
    }
  };
  return {
    toggleHidden,
    retryConnection,
    // Hands its promise on, unlike the actions marked `void`, so the caller can wait for the end
    // of the resync. That comes after 20 seconds at the latest.
    refresh: () => resyncHome(home),
    send: () => void send(),
    receive: () => open('/receive'),
    // Each chain's coin can be swapped.
    swap: FeatureFlags.enableSwap ? () => void openAndRefresh('/swap') : undefined,
    scan: () => void scan(),
    openSettings: () => void openAndRefresh('/settings'),
    openSyncDetails: () => {
      // Read at the tap, so a wallet renamed since the last render has its present name in the
      // sheet. Without a record the name is null and the wallet doesn't count as restoring.
      const record = sl.get(walletRegistryToken).byId(walletId);
      const walletName = record?.displayName ?? null;
      const isRestoring = record?.restorePending ?? false;
      const onReopen = () => home.add(new WalletHomeLoadRequested());
      void openSheet((sheets) =>
        sheets.showSyncDetailsSheet(router, { home, walletName, isRestoring, onReopen }),
      );
    },
    openLockedBalance: () =>
      void openSheet((sheets) => sheets.showLockedBalanceSheet(router, { home, hideAmounts })),
    shield: () => home.add(new WalletHomeShieldRequested()),
    snoozeShield: () => home.add(new WalletHomeShieldSnoozed()),
    runMigrationStep: () => home.add(new WalletHomeMigrationStepRequested()),
    manageAssets: () => open('/manage-assets'),
    viewPools: () => {
      // Adds the same event as `shield` below the home's own card, so both ways to shield run
      // through the bloc.
      const onShield = () => home.add(new WalletHomeShieldRequested());
      void openSheet((sheets) => sheets.showPoolBreakdownSheet(router, { home, hideAmounts, onShield }));
    },
    openStaking: () => void openAndRefresh('/staking'),
    claimAlias: () => void openAliasClaim(router, aliases),
    declineAlias: () => storeAside(aliases.dismissBanner()),
    reorderAssets: (order) => home.add(new WalletHomeAssetsReordered({ order })),
    liftAsset: () => sl.get(hapticsControllerToken).selection(),
    viewActivity: () => open('/history'),
    openActivity: (item) => void router.push(AppRoutes.transactionDetailFor(item.transfer.txId), item),
  };
}
