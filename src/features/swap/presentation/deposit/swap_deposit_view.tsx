/*
 * Chooses what a swap shows after it was confirmed, from the passed state alone. The checks run in
 * a fixed order, and each one relies on the earlier ones having returned: a finished native swap,
 * a failed deposit, an order that doesn't exist yet, and then the order itself, as an outcome once
 * it has ended or as progress before that. The button helpers turn the state's flags and the
 * passed actions into plain data, which SwapOrderFrame draws.
 */
import type { ReactNode } from 'react';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { Spoken } from '#/design_system/views/spoken';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { swapStatusLabel } from '../history/swap_status_label';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import type { UnifiedSwapState } from '../unified_swap_state';
import { CompletionCard } from './completion_card';
import { DepositFailedView } from './deposit_failed_view';
import { OrderProgress } from './order_progress';
import styles from './swap_deposit_view.module.css';
import type { SwapOrderActions } from './swap_order_actions';
import { type OrderButton, SwapOrderFrame } from './swap_order_frame';
import { SwapOutcome } from './swap_outcome';

interface SwapDepositViewProps {
  readonly header: ReactNode;
  readonly state: UnifiedSwapState;
  readonly actions: SwapOrderActions;
}

/** From the user's yes until the swap has ended. */
export function SwapDepositView({ header, state, actions }: SwapDepositViewProps) {
  const { nativeTxId, order, status } = state;
  // A swap within Zano ends with a transaction id and no order, as NativeSwap sets it. Without
  // this branch it would fall through to the spinner below and stay there.
  if (!order && nativeTxId !== '') {
    return (
      <SwapOrderFrame header={header} buttons={[done(actions)]}>
        <SwapOutcome isOk title={SwapOrderMessages.complete} body={SwapOrderMessages.swappedOnChain} />
        <AccentSurface variant="card" padding="0 18px">
          <SwapCopyableValue
            label={SwapOrderMessages.transaction}
            value={nativeTxId}
            viewKey="swap_native_tx"
          />
        </AccentSurface>
      </SwapOrderFrame>
    );
  }
  // Has to come before the check for a missing order: a deposit that fails before there is an
  // order would otherwise look as if it were still being created.
  if (status === 'depositFailed') {
    return <DepositFailedView header={header} state={state} actions={actions} />;
  }
  if (!order) {
    return <Creating header={header} isDepositing={state.isInboundBridgeDeposit} />;
  }
  // Two different statuses are asked here: the screen's own and the order's. An order can also end
  // without success, so this one decides whether an outcome is shown, and isOk decides which.
  const hasEnded = status === 'completed' || SwapOrderStatus.isTerminal(order.status);
  const isOk = SwapOrderStatus.isOk(order.status);
  return (
    <SwapOrderFrame header={header} buttons={buttonsFor(state, actions)}>
      <Spoken text={swapStatusLabel(order.status)} />
      {hasEnded ? (
        <>
          <SwapOutcome
            isOk={isOk}
            title={isOk ? SwapOrderMessages.complete : SwapOrderMessages.failed}
            body={swapStatusLabel(order.status)}
          />
          <CompletionCard state={state} order={order} />
        </>
      ) : (
        <OrderProgress state={state} order={order} />
      )}
    </SwapOrderFrame>
  );
}

/**
 * Cancel and new swap depend on their flags, refresh is there until the status is 'completed'.
 * With canCancelOrder true and canLeaveOrder false the row is cancel, refresh.
 */
function buttonsFor(state: UnifiedSwapState, actions: SwapOrderActions): readonly OrderButton[] {
  const { canCancelOrder, canLeaveOrder, isDepositInDoubt, status } = state;
  if (status === 'completed') {
    return [newSwap(actions), done(actions)];
  }
  // In a status other than 'monitoring' the button keeps its place in the row but has no handler.
  // Its key stays the same when the label changes, so React keeps the same button.
  const refresh: OrderButton = {
    label: isDepositInDoubt ? SwapOrderMessages.checkAgain : SwapOrderMessages.refresh,
    viewKey: 'swap_deposit_refresh',
    // The wallet is still busy paying.
    onPressed: status === 'monitoring' ? actions.refresh : undefined,
  };
  const cancel = {
    label: SwapOrderMessages.cancel,
    viewKey: 'swap_deposit_cancel',
    onPressed: actions.cancel,
  };
  return [...(canCancelOrder ? [cancel] : []), ...(canLeaveOrder ? [newSwap(actions)] : []), refresh];
}

/**
 * The action is taken off its object and later called alone, so an implementation that needs
 * "this" has to be bound beforehand.
 */
const newSwap = ({ newSwap: onPressed }: SwapOrderActions): OrderButton => ({
  label: SwapOrderMessages.newSwap,
  viewKey: 'swap_deposit_reset',
  onPressed,
});

/**
 * The main flag makes SwapOrderFrame draw this one as the prominent button.
 */
const done = ({ done: onPressed }: SwapOrderActions): OrderButton => ({
  label: SwapOrderMessages.done,
  viewKey: 'swap_deposit_done',
  isMain: true,
  onPressed,
});

interface CreatingProps {
  readonly header: ReactNode;
  /** The wallet pays before there is an order. */
  readonly isDepositing: boolean;
}

/**
 * The status role lets screen readers announce the text politely, also when it changes from one
 * wording to the other.
 */
function Creating({ header, isDepositing }: CreatingProps) {
  return (
    <SendStep header={header}>
      <div className={styles.creating} role="status" data-key="swap_creating">
        <ProgressCircle size={32} thickness={3} />
        {isDepositing ? (
          <p>
            {SwapOrderMessages.sendingDeposit}
            <br />
            {SwapOrderMessages.takesMinute}
          </p>
        ) : (
          <p>{SwapOrderMessages.creating}</p>
        )}
      </div>
    </SendStep>
  );
}
