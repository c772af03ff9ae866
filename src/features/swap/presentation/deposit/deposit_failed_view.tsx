import type { ReactNode } from 'react';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapMessages } from '#/l10n/swap_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { swapExactAmount } from '../failures/swap_exact_amount';
import { swapFailureMessage } from '../failures/swap_failure_message';
import { SwapFailureNote } from '../failures/swap_failure_note';
import type { UnifiedSwapState } from '../unified_swap_state';
import { swapAmountText } from '../views/swap_amount_text';
import { SwapCopyableValue } from '../views/swap_copyable_value';
import styles from './order_lines.module.css';
import type { SwapOrderActions } from './swap_order_actions';
import { type OrderButton, SwapOrderFrame } from './swap_order_frame';
import { SwapOutcome } from './swap_outcome';

interface DepositFailedViewProps {
  readonly header: ReactNode;
  readonly state: UnifiedSwapState;
  readonly actions: SwapOrderActions;
}

/** The order stands, and nothing has been paid: what is in the way, and what can be done. */
export function DepositFailedView({ header, state, actions }: DepositFailedViewProps) {
  const { canAcceptDepositAmount, canRetryDeposit, coin, failure, order, quotes, to } = state;
  const changed = failure instanceof SwapDepositAmountChangedFailure ? failure : null;
  const accepted = canAcceptDepositAmount ? changed : null;
  return (
    <SwapOrderFrame
      header={header}
      isStacked={accepted !== null}
      buttons={buttonsFor(accepted, canRetryDeposit, actions)}
    >
      <SwapOutcome
        isOk={false}
        title={SwapOrderMessages.notSent}
        body={changed ? SwapOrderMessages.amountChanged : SwapOrderMessages.noFundsMoved}
      />
      {failure && <SwapFailureNote text={swapFailureMessage(failure, coin)} viewKey="swap_deposit_failure" />}
      {order && (
        <AccentSurface variant="card" padding="0 18px">
          <dl className={styles.rows}>
            <SendInfoRow label={SwapOrderMessages.provider}>
              <bdi>{quotes.find(({ provider }) => provider === order.provider)?.name ?? order.provider}</bdi>
            </SendInfoRow>
            {accepted && order.amountTo !== null && (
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

function buttonsFor(
  accepted: SwapDepositAmountChangedFailure | null,
  canRetry: boolean,
  { acceptAmount, cancel: onCancel, retry: onRetry }: SwapOrderActions,
): readonly OrderButton[] {
  const cancel = { label: SwapOrderMessages.cancel, viewKey: 'swap_deposit_cancel', onPressed: onCancel };
  if (accepted) {
    const { asset, orderAmount } = accepted;
    const label = SwapMessages.xSwapDepositSendAmount(swapExactAmount(orderAmount, asset));
    const onPressed = () => acceptAmount(orderAmount);
    return [{ label, viewKey: 'swap_deposit_accept_amount', isMain: true, onPressed }, cancel];
  }
  const retry = {
    label: SwapOrderMessages.tryAgain,
    viewKey: 'swap_deposit_retry',
    isMain: true,
    onPressed: onRetry,
  };
  return canRetry ? [cancel, retry] : [cancel];
}
