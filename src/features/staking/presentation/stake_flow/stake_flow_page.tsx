/*
 * Ties a stake flow to its route: it creates the cubit for the session's wallet, starts it, and
 * hands its state to the view. User actions go from the view to the cubit, and the new state comes
 * back through `useBlocState`. Going back is decided by the cubit first, and the route closes only
 * when no step is left.
 */
import { useMemo } from 'react';
import { paymentToken } from '#/core/payments/payment';
import { useToldFailure } from '#/core/session/told_failure';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import type { StakingOps } from '#/core/wallet/wallet_capabilities';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { stakingPriceOf } from '../../domain/staking_price_of';
import { StakingScope } from '../staking_scope';
import { StakeFlowCubit } from './stake_flow_cubit';
import { StakeFlowView } from './stake_flow_view';

/** Stakes from the open wallet. Closes with whether a stake was sent. */
export default function StakeFlowPage() {
  return <StakingScope builder={(wallet) => <StakeFlow wallet={wallet} />} />;
}

function StakeFlow({ wallet }: { wallet: StakingOps }) {
  const route = useRoute<boolean>();
  const flow = useBloc(
    () => createFlow(wallet),
    (flow) => void flow.start(),
  );
  const current = useBlocState(flow, (state) => state);
  const failure = useToldFailure(current.failure);
  // The view gets a copy of the state with the failure that `useToldFailure` returns. The memo
  // makes a new copy only when the state or that failure changes.
  const state = useMemo(() => current.copyWith({ failure }), [current, failure]);
  const back = () => {
    if (!flow.back()) {
      // The result is true only when the flow ends at `done`. Leaving from the validator list
      // gives false.
      route.close(flow.state.step === 'done');
    }
  };
  usePopScope(false, back);
  return <StakeFlowView state={state} flow={flow} onBack={back} />;
}

function createFlow(wallet: StakingOps): StakeFlowCubit {
  const asset = sessionStakingAsset();
  const session = sl.get(walletBaseToken);
  return new StakeFlowCubit({
    wallet,
    payment: sl.get(paymentToken),
    // A missing balance entry becomes null, which the state reads as unknown. An unlocked balance
    // of 0n stays 0n, since `??` replaces only null and undefined.
    readAvailable: async () => (await session.getBalances()).get(asset.id)?.unlocked ?? null,
    readPrice: () => stakingPriceOf(asset),
  });
}
