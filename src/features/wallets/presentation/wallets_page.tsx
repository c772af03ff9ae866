/*
 * Joins the route, the session and the bloc into the screen for one coin. The coin comes from the
 * location, the bloc is asked to load it, and its state decides between the empty screen and the
 * list. What the user does goes through `WalletActions` to the bloc or the router, and the bloc's
 * signals come back through `useWalletsSignals`.
 */
import { useEffect, useState } from 'react';
import { AppRoutes } from '#/core/navigation/app_routes';
import { activeProfileToken } from '#/core/profile/active_profile';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { EmptyWalletsScaffold } from './empty_wallets_scaffold';
import { useWalletsSignals } from './use_wallets_signals';
import { WalletActions } from './wallet_actions';
import { walletListLocked } from './wallet_list_locked';
import { walletsBlocToken } from './wallets_bloc';
import { WalletsRequested } from './wallets_event';
import { WalletsView } from './wallets_view';

export { initWalletsDependencies as register } from '../injection_container';

/** The wallets of one coin: to open, to delete and to add to. */
export default function WalletsPage({ location }: RouteMatch) {
  const coin = AppRoutes.coinOf(location);
  const router = useRouter();
  const route = useRoute();
  const session = sl.get(walletSessionManagerToken);
  // Asked once, on the first render, so a wallet that opens while the page is shown does not
  // change the answer.
  const [isLocked] = useState(() => walletListLocked(session));
  const bloc = useBloc(
    () => sl.get(walletsBlocToken, coin),
    (bloc) => bloc.add(new WalletsRequested({ coin })),
  );
  const state = useBlocState(bloc, (state) => state);
  useWalletsSignals(bloc);
  // A PIN that is entered to add a wallet can lead to another profile.
  useEffect(
    () => sl.get(activeProfileToken).addListener(() => bloc.add(new WalletsRequested({ coin }))),
    [bloc, coin],
  );
  // A page that was opened directly has nothing below it to return to.
  const goBack = () => (route.canPop ? route.close() : router.go('/onboarding'));
  const actions = new WalletActions({ coin, isLocked, list: bloc, session, router });
  // The list is also empty before the first load has ended, so the status has to be checked, or
  // the empty screen would flash up first.
  if (state.status === 'loaded' && state.wallets.length === 0) {
    return (
      <EmptyWalletsScaffold
        coin={coin}
        onBack={goBack}
        onRestore={actions.restore}
        onCreate={actions.create}
      />
    );
  }
  // Deleting takes a PIN: another way of unlocking does not allow it. Unlike `isLocked`,
  // `unlockedWith` is read anew at each render.
  return (
    <WalletsView
      state={state}
      mayDelete={!isLocked && session.unlockedWith === 'pin'}
      onBack={goBack}
      actions={actions}
    />
  );
}
