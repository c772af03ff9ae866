/*
 * Connects the swap of one wallet to its view: state flows down as props, and what the user does
 * goes back as events. On the way it filters the failure shown, plays a sound on success and
 * decides whether a system back may leave the page.
 */
import { type ReactNode, useMemo } from 'react';
import { soundServiceToken } from '#/core/feedback/sound_service';
import { useToldFailure } from '#/core/session/told_failure';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { SwapKeypadForm } from './form/swap_keypad_form';
import { unifiedSwapBlocToken } from './unified_swap_bloc';
import { UnifiedSwapEditRequested, UnifiedSwapStarted } from './unified_swap_event';
import type { UnifiedSwapState } from './unified_swap_state';
import { UnifiedSwapView } from './unified_swap_view';
import { SwapPayer } from './wallets/swap_payer';

interface UnifiedSwapPageProps {
  readonly walletId: string;
  /** Below the header, while nothing is ordered yet. */
  readonly tabs?: ReactNode;
}

export function UnifiedSwapPage({ walletId, tabs }: UnifiedSwapPageProps) {
  const router = useRouter();
  const route = useRoute();
  // The first function fetches the swap for this wallet, the second sends the event that starts
  // it.
  const swap = useBloc(
    () => sl.get(unifiedSwapBlocToken, walletId),
    (swap) => swap.add(new UnifiedSwapStarted()),
  );
  const current = useBlocState(swap, (state) => state);
  // Called on each render, also when its result is not used, because hooks must not depend on a
  // condition.
  const toldDeposit = useToldFailure(current.failure);
  // Of all other steps a provider can be to blame.
  const failure = current.status === 'depositFailed' ? toldDeposit : current.failure;
  // The copy is a new object, so it is kept until the state or the failure changes.
  const state = useMemo(() => current.copyWith({ failure }), [current, failure]);

  // Comparing both states makes the sound play on the step into success, not again on later
  // changes of a finished swap.
  useBlocListener(swap, (now, before) => {
    if (hasSucceeded(now) && !hasSucceeded(before)) {
      void sl.get(soundServiceToken).playSent();
    }
  });
  // A system back leads from the review to the form. Nothing leads away from money that is on its way.
  usePopScope(state.status !== 'review' && !state.isUnderWay, () => swap.add(new UnifiedSwapEditRequested()));

  return (
    <UnifiedSwapView
      state={state}
      add={(event) => swap.add(event)}
      form={<SwapKeypadForm swap={swap} />}
      payer={<SwapPayer swap={swap} walletId={walletId} />}
      tabs={tabs}
      onOpenHistory={() => void router.push('/swap/history')}
      onLeave={() => (route.canPop ? route.close() : router.go('/'))}
    />
  );
}

/**
 * Being completed is not enough. It takes either a native transaction id or an order whose status
 * counts as good; with an empty id and no order the result is false, and no sound plays.
 */
function hasSucceeded({ nativeTxId, order, status }: UnifiedSwapState): boolean {
  return (
    status === 'completed' && (nativeTxId !== '' || (order !== null && SwapOrderStatus.isOk(order.status)))
  );
}
