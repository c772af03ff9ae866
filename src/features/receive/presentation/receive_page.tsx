import { useMemo } from 'react';
import { copyToClipboard } from '#/core/address/copy_to_clipboard';
import { shareText } from '#/core/address/share_text';
import { hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import { ActiveSessionScope } from '#/features/shell/presentation/active_session_scope';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { ReceiveActions } from './receive_actions';
import { receiveBlocToken } from './receive_bloc';
import { ReceiveAddressKindSelected, ReceiveAddressRequested, ReceiveAssetSelected } from './receive_event';
import { ReceiveView } from './receive_view';
import { useAliasHandle } from './use_alias_handle';

export { initReceiveDependencies as register } from '../injection_container';

/** Where the open wallet can be paid. */
export default function ReceivePage() {
  return <ActiveSessionScope builder={() => <Receive />} noWalletBuilder={() => <NoWalletSelectedView />} />;
}

function Receive() {
  const route = useRoute();
  const bloc = useBloc(
    () => sl.get(receiveBlocToken),
    (bloc) => bloc.add(new ReceiveAddressRequested()),
  );
  const state = useBlocState(bloc, (state) => state);
  const aliasHandle = useAliasHandle(state.supportsAlias);
  const actions = useMemo(
    (): ReceiveActions => ({
      retry: () => bloc.add(new ReceiveAddressRequested()),
      selectAsset: (asset) => bloc.add(new ReceiveAssetSelected({ asset })),
      selectKind: (kind) => bloc.add(new ReceiveAddressKindSelected({ kind })),
      copy,
      share: (view, text) => void shareText(text, view, ReceiveMessages.shareSubject),
    }),
    [bloc],
  );
  return (
    <ReceiveView
      state={state}
      aliasHandle={aliasHandle}
      actions={actions}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}

const copy: ReceiveActions['copy'] = async (view, text, confirmation) => {
  try {
    await copyToClipboard(view, text, confirmation);
  } catch (error) {
    AppLogger.w(`Receive: not copied (${errorType(error)}).`);
    return false;
  }
  sl.get(hapticsControllerToken).success();
  return true;
};
