/*
 * Connects the history bloc to the screen. The bloc is started once for the session's wallet and
 * then asked for new rows by a timer, on return to the app and by the user. Its state flows down
 * into HistoryView, and what the user does comes back through the actions as events.
 */
import { useEffect, useMemo, useState } from 'react';
import { AppRoutes } from '#/core/navigation/app_routes';
import { useConnectionTrouble } from '#/core/session/use_connection_trouble';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { startPeriodicTimer } from '#/toolkit/timers';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { historyBlocToken } from './history_bloc';
import { HistoryNextPageRequested, HistoryRefreshed, HistoryStarted } from './history_event';
import { type HistoryActions, HistoryView } from './history_view';
import { useSearchTexts } from './use_search_texts';

export { initHistoryDependencies as register } from '../injection_container';

const refreshPeriodMs = 15_000;

/** The activity of the open wallet. */
export default function HistoryPage() {
  return <ActiveSessionScope builder={(walletId) => <History walletId={walletId} />} />;
}

function History({ walletId }: { walletId: string }) {
  const router = useRouter();
  const route = useRoute();
  // The initializer runs on the first render only, so the coin stays that of the wallet this was
  // mounted with.
  const [{ coin }] = useState(() => sl.get(walletBaseToken));
  const bloc = useBloc(
    () => sl.get(historyBlocToken),
    (bloc) => bloc.add(new HistoryStarted()),
  );
  const state = useBlocState(bloc, (state) => state);
  const searchTexts = useSearchTexts(walletId);
  const trouble = useConnectionTrouble();

  const [now, setNow] = useState(() => new Date());
  useEffect(
    () =>
      startPeriodicTimer(refreshPeriodMs, () => {
        bloc.add(new HistoryRefreshed());
        // Renders the view with the current time, even when the refresh brings no new state.
        setNow(new Date());
      }),
    [bloc],
  );

  useEffect(
    () =>
      sl.get(deviceToken).lifecycle.observe((lifecycle) => {
        if (lifecycle === 'resumed') {
          bloc.add(new HistoryRefreshed());
        }
      }),
    [bloc],
  );

  // Kept the same between renders, so that new state alone doesn't hand the view new callbacks.
  const actions = useMemo(
    (): HistoryActions => ({
      // Reads the first page anew and replaces the rows, where a refresh merges into them.
      retry: () => bloc.add(new HistoryStarted()),
      refresh: () => {
        // Has to come before newestPageRead is taken: adding the event is what sets the promise of
        // the new read.
        bloc.add(new HistoryRefreshed());
        return bloc.newestPageRead;
      },
      // The bloc ignores this unless its status is 'loaded' and older rows remain, so it may be
      // called too often.
      loadOlder: () => bloc.add(new HistoryNextPageRequested()),
      open: (item) => void router.push(AppRoutes.transactionDetailFor(item.transfer.txId), item),
      // With a page to go back to, receive takes the place of this one, and going back from there
      // skips the history.
      receive: () => void (route.canPop ? router.replace('/receive') : router.push('/receive')),
    }),
    [bloc, router, route],
  );
  return (
    <HistoryView
      coin={coin}
      state={state}
      searchTexts={searchTexts}
      trouble={trouble}
      now={now}
      actions={actions}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}
