/*
 * Shows the list of wallets, or a welcome with the chains where there are none, and connects their
 * taps to the router. NetworkSelection supplies what is shown: order, wallets, active wallet, lock
 * and whether a restore can go on. The wallets bloc handles the change to another wallet, and an
 * overlay covers the page while it has a switchingId. Both views share the layout and the way into
 * a restore.
 */
import { useEffect, useRef } from 'react';
import { coinOrderServiceToken } from '#/core/assets/coin_order_service';
import { showsCloud } from '#/core/backup/transport/shows_cloud';
import { CoinType } from '#/core/coins/coin_type';
import { listWalletsToken } from '#/core/lifecycle/list_wallets';
import { AppRoutes } from '#/core/navigation/app_routes';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { SwitchingOverlay } from '#/design_system/views/switching_overlay';
import { handleWalletTap } from '#/features/wallets/presentation/handle_wallet_tap';
import { refusedWhileSwitching } from '#/features/wallets/presentation/refused_while_switching';
import { useWalletsSignals } from '#/features/wallets/presentation/use_wallets_signals';
import { walletsBlocToken } from '#/features/wallets/presentation/wallets_bloc';
import { WalletNavigationHandled } from '#/features/wallets/presentation/wallets_event';
import { WalletMessages } from '#/l10n/wallet_messages';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useIsTopRoute, useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { type CloudRestoreEntry, cloudRestoreEntryToken } from '../domain/cloud_restore_entry';
import { ChainList } from './chain_list';
import { NetworkSelection } from './network_selection';
import styles from './select_network_page.module.css';
import { useRowInSight } from './use_row_in_sight';
import { Welcome } from './welcome';

export { initWalletsDependencies as register } from '#/features/wallets/injection_container';

/** Where a newcomer picks the first chain, and everybody else a wallet. Who came from elsewhere can go back. */
export default function SelectNetworkPage({ location }: RouteMatch) {
  const router = useRouter();
  const route = useRoute();
  const session = sl.get(walletSessionManagerToken);
  // Null where no cloud restore is registered or the cloud isn't shown; the test for the
  // registration has to come before the lookup. Without it, the list gets no provider.
  const cloudRestore =
    sl.isRegistered(cloudRestoreEntryToken) && showsCloud() ? sl.get(cloudRestoreEntryToken) : null;
  const selection = useNetworkSelection(cloudRestore);
  const state = useBlocState(selection, (state) => state);
  // The bloc is looked up by a coin even when no wallet is active, so Zano stands in then.
  const wallets = useBloc(() => sl.get(walletsBlocToken, state.activeCoin ?? CoinType.zano));
  const isSwitching = useBlocState(wallets, ({ switchingId }) => switchingId !== null);
  // The page stays where it is in the shell and must not stay covered.
  useWalletsSignals(wallets, () => wallets.add(new WalletNavigationHandled()));

  const page = useRef<HTMLDivElement>(null);
  useRowInSight(page, state.activeWalletId);

  const openChain = (coin: CoinType) => void router.push(AppRoutes.walletsFor(coin));
  const restore = () => {
    // Leaving for a restore must not cross with the opening of a wallet. A restore that was begun
    // is continued; otherwise the user goes to the page for restoring a backup.
    if (!refusedWhileSwitching(session)) {
      void router.push(state.canResumeRestore ? '/onboarding/cloud-restore' : '/onboarding/backup-restore');
    }
  };
  // With nothing beneath to return to, there is no route to close, and the start page takes its
  // place.
  const dismiss = () => (route.canPop ? route.close() : router.go('/'));
  // A route that isn't in the router's own list is shown inside the shell. The back button depends
  // on "from" in the address alone, not on whether the route can pop.
  const layout = {
    isInShell: !router.routes.includes(route),
    onBack: location.query.has('from') ? dismiss : undefined,
  };
  return (
    <div ref={page} className={styles.stack}>
      {state.hasWallets ? (
        <ChainList
          {...layout}
          state={state}
          provider={cloudRestore?.provider ?? null}
          onReorder={(order) => selection.reorder(order)}
          onWalletTap={(record) => {
            // Compared at the tap against the state of the latest render, so that the handler can
            // tell a tap on the open wallet from a change to another.
            const isActive = record.id === state.activeWalletId;
            void handleWalletTap({ record, isActive, isLocked: state.isLocked }, wallets, session, router);
          }}
          onManage={openChain}
          onResumeRestore={restore}
        />
      ) : (
        <Welcome
          {...layout}
          order={state.order}
          canResumeRestore={state.canResumeRestore}
          onChainTap={openChain}
          onRestore={restore}
        />
      )}
      {isSwitching && <SwitchingOverlay message={WalletMessages.opening} />}
    </div>
  );
}

/** Reads everything anew whenever the user comes to the page. */
function useNetworkSelection(cloudRestore: CloudRestoreEntry | null): NetworkSelection {
  // start belongs to the set-up of the selection; the effect below repeats only refresh, so that
  // one instance lasts through all visits.
  const selection = useBloc(
    () =>
      new NetworkSelection({
        coinOrder: sl.get(coinOrderServiceToken),
        listWallets: sl.get(listWalletsToken),
        session: sl.get(walletSessionManagerToken),
        activeWallet: sl.get(activeWalletStoreToken),
        cloudRestore,
      }),
    (selection) => selection.start(),
  );
  const isTop = useIsTopRoute();
  // Runs on mounting and whenever the page gets to the top or is covered, but reads only in the
  // first case. A wallet that was added on a page above is thus found on the way back, and the
  // welcome can give way to the list.
  useEffect(() => {
    if (isTop) {
      selection.refresh();
    }
  }, [isTop, selection]);
  return selection;
}
