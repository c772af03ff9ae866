/*
 * Connects the receive screen to the open session. ReceivePage shows a placeholder while no wallet
 * is open, and otherwise Receive, which takes its bloc and alias controller from the locator.
 * State flows down into ReceiveView, and the user's choices return through the actions as events
 * for the bloc.
 */
import { type ComponentType, useMemo } from 'react';
import { offersDirectDeposit } from '#/core/direct_deposit/offers_direct_deposit';
import { hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { shareText } from '#/core/sharing/share_text';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import { aliasControllerToken } from '#/features/aliases/presentation/alias_controller';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { ReceiveActions } from './receive_actions';
import { receiveBlocToken } from './receive_bloc';
import { ReceiveAddressKindSelected, ReceiveAddressRequested, ReceiveAssetSelected } from './receive_event';
import { ReceiveView } from './receive_view';

export { initReceiveDependencies as register } from '../injection_container';

/**
 * The route's fields are optional, so the page can also be rendered on its own, without a match.
 */
interface ReceivePageProps extends Partial<RouteMatch> {
  /** Shows other ways to the address in place of it, for the wallets that have some. */
  readonly DepositSection?: ComponentType<{ readonly address: string }>;
}

/** Where the open wallet can be paid. */
export default function ReceivePage({ DepositSection }: ReceivePageProps) {
  return (
    <ActiveSessionScope
      builder={() => <Receive DepositSection={DepositSection} />}
      noWalletBuilder={() => <NoWalletSelectedView />}
    />
  );
}

function Receive({ DepositSection }: ReceivePageProps) {
  const route = useRoute();
  // The second callback sends the first request. Without it the state would stay 'initial' until
  // the wallet reported that it is synced.
  const bloc = useBloc(
    () => sl.get(receiveBlocToken),
    (bloc) => bloc.add(new ReceiveAddressRequested()),
  );
  const state = useBlocState(bloc, (state) => state);
  const aliases = useBloc(() => sl.get(aliasControllerToken));
  // An empty handle becomes null as well, which leaves the view a single value for "no alias".
  const aliasHandle = useBlocState(aliases, ({ handle }) => handle || null);
  // The actions depend on the bloc alone, so they stay the same objects while the state changes.
  const actions = useMemo(
    (): ReceiveActions => ({
      retry: () => bloc.add(new ReceiveAddressRequested()),
      selectAsset: (asset) => bloc.add(new ReceiveAssetSelected({ asset })),
      selectKind: (kind) => bloc.add(new ReceiveAddressKindSelected({ kind })),
      confirmCopy: () => sl.get(hapticsControllerToken).success(),
      // Sharing is not waited for, and its result is dropped here.
      share: (view, text) => void shareText(text, view, ReceiveMessages.shareSubject),
    }),
    [bloc],
  );
  // The deposit section is passed on only for coins that offer direct deposits, and a way back
  // only when the route can be popped.
  return (
    <ReceiveView
      state={state}
      aliasHandle={aliasHandle}
      actions={actions}
      DepositSection={offersDirectDeposit(state.coin) ? DepositSection : undefined}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}
