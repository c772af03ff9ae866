/*
 * Connects a bloc to the view that lists the wallet's assets, inside a scope for the active
 * session. The bloc gets its services from the locator and is asked to load as soon as it is set
 * up. From then on its state flows down into the view, and what the user does comes back as
 * events.
 */
import { useCallback, useState } from 'react';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { type ContractTokenSpec, contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { ManageAssetsBloc } from './manage_assets_bloc';
import {
  ManageAssetsLoadRequested,
  ManageAssetsSearchChanged,
  ManageAssetsToggled,
} from './manage_assets_event';
import { ManageAssetsView } from './manage_assets_view';
import { showAddTokenSheet } from './show_add_token_sheet';

/** What the home of the open wallet lists. */
export default function ManageAssetsPage() {
  return <ActiveSessionScope builder={() => <ManageAssets />} />;
}

function ManageAssets() {
  const router = useRouter();
  const bloc = useBloc(
    () => new ManageAssetsBloc(sl.get(getBalancesToken), sl.get(assetVisibilityServiceToken)),
    (bloc) => bloc.add(new ManageAssetsLoadRequested()),
  );
  const state = useBlocState(bloc, (state) => state);
  // The view needs the same function from render to render, so this one changes only with the
  // bloc.
  const toggle = useCallback(
    (assetId: string, enabled: boolean) => bloc.add(new ManageAssetsToggled({ assetId, enabled })),
    [bloc],
  );
  // The initializer's first result is kept, so the coin is looked up once per mount. Without a
  // spec the view gets no onAddToken.
  const [spec] = useState(() => contractTokenSpecFor(sl.get(walletBaseToken).coin));
  const addToken = async (spec: ContractTokenSpec) => {
    // Waits until the sheet has closed. Only a token that was really added is worth a reload.
    if (await showAddTokenSheet(router, { spec, owner: bloc })) {
      bloc.add(new ManageAssetsLoadRequested());
    }
  };
  return (
    <ManageAssetsView
      state={state}
      onSearch={(query) => bloc.add(new ManageAssetsSearchChanged({ query }))}
      onToggle={toggle}
      onAddToken={spec ? () => void addToken(spec) : undefined}
      onBack={() => router.maybePop()}
    />
  );
}
