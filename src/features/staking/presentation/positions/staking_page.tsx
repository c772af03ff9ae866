/*
 * Joins the StakingCubit to the screen: the wallet from the staking scope goes into the cubit, the
 * cubit's state into StakingView, and the view's callbacks back into the cubit. A listener turns
 * changes of that state into things that happen once, a sheet for a new plan or a snack bar for a
 * notice or failure.
 */
import { paymentToken } from '#/core/payments/payment';
import { toldFailure } from '#/core/session/told_failure';
import type { StakingOps } from '#/core/wallet/wallet_capabilities';
import { StakingMessages } from '#/l10n/staking_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { stakingPriceOf } from '../../domain/staking_price_of';
import { StakingScope } from '../staking_scope';
import { showStakeActionSheet } from './show_stake_action_sheet';
import { StakingCubit } from './staking_cubit';
import { StakingView } from './staking_view';

/** The stakes of the open wallet. */
export default function StakingPage() {
  return <StakingScope builder={(wallet) => <Stakes wallet={wallet} />} />;
}

function Stakes({ wallet }: { wallet: StakingOps }) {
  const router = useRouter();
  const route = useRoute();
  const staking = useBloc(
    () =>
      new StakingCubit({
        wallet,
        payment: sl.get(paymentToken),
        readPrice: () => stakingPriceOf(sessionStakingAsset()),
      }),
    (staking) => void staking.start(),
  );
  const state = useBlocState(staking, (state) => state);

  const say = (message: string) => {
    sl.get(snackBarsToken).replace(message);
    staking.noticeShown();
  };
  // Each branch waits for a change from null to a value, so later states that still carry the same
  // plan or notice do nothing. noticeShown() sets notice and failure back to null, without which
  // the next message would not be announced.
  useBlocListener(staking, ({ plan, notice, failure }, previous) => {
    if (plan && !previous.plan) {
      // Sheets and dialogs are skipped by their kind, so only another page on top counts as having
      // gone on.
      const isInSight = router.routes.findLast(({ spec }) => spec.kind === 'page') === route;
      if (isInSight) {
        void showStakeActionSheet(router, staking, plan);
      } else {
        // Without a sheet nobody could confirm or dismiss this plan, so what was built is given
        // back at once.
        staking.dismissPlan(plan);
      }
    } else if (notice && !previous.notice) {
      say(StakingMessages[notice]);
    } else if (failure && !previous.failure) {
      say(toldFailure(failure).localizedMessage());
    }
  });

  const stake = async () => {
    // Settles when the stake page is left. Only a true result sets the delayed network refreshes.
    const isStaked = await router.push<boolean>('/staking/new');
    if (isStaked) {
      staking.followUp();
    } else {
      // A stake whose outcome is unclear shows too.
      void staking.showCached();
    }
  };
  return (
    <StakingView
      state={state}
      onRefresh={() => staking.refresh()}
      onPrepare={(position) => void staking.prepare(position)}
      onStake={() => void stake()}
      onBack={() => route.close()}
    />
  );
}
