/*
 * Connects a route with the page of an asset. The route gives the id and perhaps a balance, and
 * the session scope tells whether there is a wallet to ask. AssetDetail then creates the cubit,
 * starts its load and hands the state to the view, along with callbacks that hide the router from
 * it.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { AssetBalance } from '#/core/assets/asset_balance';
import { priceServiceToken } from '#/core/prices/price_service';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { ComingSoonSheet } from '#/design_system/alerts/coming_soon_sheet';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { AssetDetailCubit } from './asset_detail_cubit';
import { AssetDetailView } from './asset_detail_view';

/** Shows the balance that it is opened with, else that of the open wallet. */
export default function AssetDetailPage({ parameters, extra }: RouteMatch) {
  // An extra that is not an AssetBalance counts as none, and the total is then read from the
  // wallet.
  const asset = {
    assetId: parameters.assetId ?? '',
    balance: extra instanceof AssetBalance ? extra : null,
  };
  return (
    <ActiveSessionScope
      builder={() => <AssetDetail {...asset} isWalletOpen />}
      noWalletBuilder={() => <AssetDetail {...asset} isWalletOpen={false} />}
    />
  );
}

interface AssetDetailProps {
  readonly assetId: string;
  readonly balance: AssetBalance | null;
  /**
   * When false, the cubit gets null for getBalances, so a total that was not given stays unknown.
   */
  readonly isWalletOpen: boolean;
}

function AssetDetail({ assetId, balance, isWalletOpen }: AssetDetailProps) {
  const router = useRouter();
  const route = useRoute();
  // The load is not awaited: the page is first drawn with what the constructor knew.
  const cubit = useBloc(
    () =>
      new AssetDetailCubit({
        assetId,
        balance,
        getBalances: isWalletOpen ? sl.get(getBalancesToken) : null,
        prices: sl.get(priceServiceToken),
      }),
    (cubit) => void cubit.load(),
  );
  const state = useBlocState(cubit, (state) => state);
  // Swap and buy both depend on enableSwap; left undefined, their buttons are not drawn. The same
  // goes for onBack on a route that cannot be popped.
  return (
    <AssetDetailView
      state={state}
      actions={{
        onSend: () => void router.push('/send'),
        onReceive: () => void router.push('/receive'),
        onSwap: FeatureFlags.enableSwap ? () => void router.push('/swap') : undefined,
        onBuy: FeatureFlags.enableSwap ? () => void ComingSoonSheet.show(router) : undefined,
      }}
      onBack={route.canPop ? () => route.close() : undefined}
    />
  );
}
