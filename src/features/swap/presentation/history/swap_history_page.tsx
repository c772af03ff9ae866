/*
 * Connects the history's bloc with its view, inside an ActiveSessionScope. The bloc gets a started
 * event when it is set up, its state flows down to SwapHistoryView, and pulling the list sends a
 * refreshed event. Tapping a row opens a sheet that listens to the same bloc, so the list and the
 * open details change together.
 */
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { showSwapSheet } from '../parts/show_swap_sheet';
import { type SwapHistoryBloc, swapHistoryBlocToken } from './swap_history_bloc';
import { SwapHistoryDetails } from './swap_history_details';
import { SwapHistoryRefreshed, SwapHistoryStarted } from './swap_history_event';
import type { SwapHistoryRow } from './swap_history_row';
import { SwapHistoryView } from './swap_history_view';

export { initSwapScreens as register } from '../../injection_container';

/** Every swap and private payment that the user may see. */
export default function SwapHistoryPage() {
  return <ActiveSessionScope builder={() => <SwapHistory />} />;
}

function SwapHistory() {
  const router = useRouter();
  const route = useRoute();
  const history = useBloc(
    () => sl.get(swapHistoryBlocToken),
    (history) => history.add(new SwapHistoryStarted()),
  );
  const state = useBlocState(history, (state) => state);
  // Turns an event into a promise, which the pull gesture can wait for: it resolves at a state
  // that is no longer refreshing.
  const refresh = () =>
    new Promise<void>((resolve) => {
      // Listening has to begin before the event is added, or a refresh that ends quickly could
      // pass unheard and leave the promise pending. The listener cancels itself first, so later
      // states don't reach it.
      const cancel = history.stream.listen(({ refreshing }) => {
        if (!refreshing) {
          cancel();
          resolve();
        }
      }, resolve);
      history.add(new SwapHistoryRefreshed());
    });
  const open = (row: SwapHistoryRow) =>
    void showSwapSheet(router, { title: SwapFormMessages.title, holder: history }, () => (
      <FollowedDetails history={history} opened={row} />
    ));
  return (
    <SwapHistoryView
      state={state}
      onRefresh={refresh}
      onOpen={open}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}

interface FollowedDetailsProps {
  readonly history: SwapHistoryBloc;
  readonly opened: SwapHistoryRow;
}

/** As they are now: the swap can end while somebody looks at it. */
function FollowedDetails({ history, opened }: FollowedDetailsProps) {
  // Looked up by entry id, since a refresh may put a new row object in place of the opened one. If
  // the id is no longer among the rows, the row that was tapped stays on screen.
  const row = useBlocState(history, ({ rows }) => rows.find(({ entry }) => entry.id === opened.entry.id));
  return <SwapHistoryDetails row={row ?? opened} />;
}
