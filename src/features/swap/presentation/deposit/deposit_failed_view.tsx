/*
 * Shows an order whose deposit was not sent or failed on its chain, with the reason, the order's
 * details and the buttons that remain. The view works out once whether a changed amount can be
 * accepted and hands the result to buttonsFor, so that the terms, the explanation and the main
 * button speak of the same offer. explain chooses the sentence under the title. The buttons only
 * call the actions that were passed in.
 */
import type { ReactNode } from 'react';
import { mayHaveLeft } from '#/core/payments/may_have_left';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { SwapPayoutChangedFailure } from '../../domain/orders/swap_payout_changed_failure';
import { swapExactAmount } from '../failures/swap_exact_amount';
import { swapFailureMessage } from '../failures/swap_failure_message';
import { SwapFailureNote } from '../failures/swap_failure_note';
import { swapAmountText } from '../parts/swap_amount_text';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './order_lines.module.css';
import type { SwapOrderActions } from './swap_order_actions';
import { type OrderButton, SwapOrderFrame } from './swap_order_frame';
import { SwapOutcome } from './swap_outcome';

interface DepositFailedViewProps {
  readonly header: ReactNode;
  readonly state: UnifiedSwapState;
  readonly actions: SwapOrderActions;
}

/** The order stands, and its provider got nothing: what is in the way, and what can be done. */
export function DepositFailedView({ header, state, actions }: DepositFailedViewProps) {
  const { canAcceptDepositAmount, canRetryDeposit, coin, deposit, failure, order, quotes, to } = state;
  const changed = failure instanceof SwapDepositAmountChangedFailure ? failure : null;
  // A failure of this type is not enough: the state must also allow the amount to be accepted.
  // Otherwise the view falls back to a retry, or to cancelling alone.
  const accepted = canAcceptDepositAmount ? changed : null;
  /** Nobody remembers the terms of an order of before. */
  const namesTerms = accepted !== null || (canRetryDeposit && state.isResumed);
  return (
    <SwapOrderFrame header={header} isStacked={namesTerms} buttons={buttonsFor(accepted, state, actions)}>
      <SwapOutcome
        isOk={false}
        title={deposit.hasFailedOnChain ? SwapOrderMessages.depositFailed : SwapOrderMessages.notSent}
        body={explain(state)}
      />
      {failure && <SwapFailureNote text={swapFailureMessage(failure, coin)} viewKey="swap_deposit_failure" />}
      {order && (
        <AccentSurface variant="card" padding="0 18px">
          <dl className={styles.rows}>
            <SendInfoRow label={SwapOrderMessages.provider}>
              <bdi>{quotes.find(({ provider }) => provider === order.provider)?.name ?? order.provider}</bdi>
            </SendInfoRow>
            {namesTerms && order.amountTo !== null && (
              <SendInfoRow label={SwapOrderMessages.youReceive} viewKey="swap_deposit_order_receive">
                <FigureWithApprox figure={swapAmountText(order.amountTo, to)} />
              </SendInfoRow>
            )}
          </dl>
          <div className={styles.copied}>
            <SwapCopyableValue label={SwapOrderMessages.orderId} value={order.id} viewKey="swap_order_id" />
          </div>
        </AccentSurface>
      )}
      {(accepted || canRetryDeposit) && (
        <p className={styles.small}>
          {accepted ? SwapOrderMessages.changedAmountExplained : SwapOrderMessages.retryExplained}
        </p>
      )}
    </SwapOrderFrame>
  );
}

/**
 * The order of the checks matters. A changed payout or amount is the most telling reason and comes
 * first; a failure on the chain comes before the last line, because a fee may be gone by then and
 * "no funds moved" would be wrong.
 */
function explain({ deposit, failure }: UnifiedSwapState): string {
  if (failure instanceof SwapPayoutChangedFailure) {
    return SwapOrderMessages.payoutChanged;
  }
  if (failure instanceof SwapDepositAmountChangedFailure) {
    return SwapOrderMessages.amountChanged;
  }
  if (deposit.hasFailedOnChain) {
    return SwapOrderMessages.failedOnChain;
  }
  // After a restart there may be no failure left to judge, and then the text is neverLeft.
  return failure && !mayHaveLeft(failure) ? SwapOrderMessages.noFundsMoved : SwapOrderMessages.neverLeft;
}

/**
 * Three cases, in this order: accept the changed amount, only cancel, or retry. Accepting comes
 * first, so it is offered whatever canRetryDeposit says.
 */
function buttonsFor(
  accepted: SwapDepositAmountChangedFailure | null,
  { canRetryDeposit, from, isResumed, order }: UnifiedSwapState,
  { acceptAmount, cancel: onCancel, retry: onRetry }: SwapOrderActions,
): readonly OrderButton[] {
  // Written out with each digit, as in "Send 1,234.500000000000000001 ETH", because pressing the
  // button agrees to that very amount.
  const sendLabel = (amount: bigint) =>
    SwapOrderMessages.xSwapDepositSendAmount(swapExactAmount(amount, swapFormattingAsset(from)));
  const cancel = { label: SwapOrderMessages.cancel, viewKey: 'swap_deposit_cancel', onPressed: onCancel };
  if (accepted) {
    // The label and the action share this one value, so what is accepted is what was read.
    const { orderAmount } = accepted;
    const label = sendLabel(orderAmount);
    const onPressed = () => acceptAmount(orderAmount);
    return [{ label, viewKey: 'swap_deposit_accept_amount', isMain: true, onPressed }, cancel];
  }
  if (!canRetryDeposit) {
    return [cancel];
  }
  // Only a resumed order names its amount on the button. For one made just now this is null, and
  // the label is "Try again".
  const amount = isResumed ? (order?.amount ?? null) : null;
  const retry = {
    label: amount === null ? SwapOrderMessages.tryAgain : sendLabel(amount),
    viewKey: 'swap_deposit_retry',
    isMain: true,
    onPressed: onRetry,
  };
  // With an amount the main button goes first, otherwise last: "Send …, Cancel" against "Cancel,
  // Try again".
  return amount === null ? [cancel, retry] : [retry, cancel];
}
