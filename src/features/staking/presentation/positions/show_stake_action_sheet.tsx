/*
 * Puts a stake action plan before the user in a sheet and ties the sheet's life to the staking
 * cubit. The cubit's state feeds the view, confirming goes back to the cubit, and the sheet closes
 * as soon as the cubit no longer holds this very plan.
 */
import { useState } from 'react';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { StakeActionPlan } from '../../domain/stake_action_plan';
import { StakeActionView, stakeActionLabel } from './stake_action_view';
import type { StakingCubit } from './staking_cubit';

/** Asks whether the plan shall be sent, and closes when that is over. Who closes it before has given the plan up. */
export async function showStakeActionSheet(
  router: Router,
  staking: StakingCubit,
  plan: StakeActionPlan,
): Promise<void> {
  await showSheet(router, () => <StakeActionSheet staking={staking} plan={plan} />, {
    label: stakeActionLabel(plan),
    transparent: true,
  });
  // Reached when the sheet is over, however it ended. The plan is handed along because the cubit
  // may have moved on from it by then.
  staking.dismissPlan(plan);
}

interface StakeActionSheetProps {
  readonly staking: StakingCubit;
  readonly plan: StakeActionPlan;
}

function StakeActionSheet({ staking, plan }: StakeActionSheetProps) {
  const route = useRoute();
  const state = useBlocState(staking, (state) => state);
  useCloseWith(staking);
  useBlocListener(staking, (state) => {
    // Compared by identity, so another plan in its place closes the sheet too.
    if (state.plan !== plan) {
      route.close();
    }
  });
  // While the sheet closes it shows what it showed last.
  const [shown, setShown] = useState(state);
  // Once the plan is gone the copy is no longer updated, which keeps price and progress steady
  // during the closing. The second check stops the render from setting the same state again and
  // again.
  if (state.plan === plan && state !== shown) {
    setShown(state);
  }
  const { snapshot, submitting, usdPrice } = shown;
  return (
    <StakeActionView
      plan={plan}
      epochEndsAt={snapshot?.epochEndsAt ?? null}
      usdPrice={usdPrice}
      isSending={submitting}
      onConfirm={() => void staking.confirm()}
    />
  );
}
