/*
 * Lays out the screen that follows a payment: header, stages and details in a scaffold with a
 * button bar. It keeps no state of its own; it draws what it is handed, leaves through the
 * callback and starts over by adding a reset event.
 */
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendStep } from '#/design_system/payment/send_step';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { PrivatePayReset } from '../private_pay_event';
import type { PrivatePayScreenProps } from '../private_pay_screen_props';
import { PaymentDetails } from './payment_details';
import { PaymentHeader } from './payment_header';
import { PaymentSteps } from './payment_steps';
import styles from './private_pay_status_view.module.css';

/** The payment has left, or may have. It is followed here until the payee has it. */
export function PrivatePayStatusView({ state, add, onLeave }: PrivatePayScreenProps) {
  const { hasFailed, order, payout, status } = state;
  // A terminal status does two things: it brings up the button for another payment, and it makes
  // the stages inert, so they stay mounted but can't be focused or clicked. Without a payout there
  // are no stages, and the details need an order as well.
  const hasEnded = SwapOrderStatus.isTerminal(status);
  return (
    <SendStep
      bar={
        <SendCtaBar
          label={PrivatePayMessages.done}
          onPressed={onLeave}
          viewKey="private_pay_done"
          secondaryLabel={hasEnded ? PrivatePayMessages.payAnother : undefined}
          onSecondary={() => add(new PrivatePayReset())}
          secondaryKey="private_pay_another"
        />
      }
    >
      <div className={styles.content}>
        <PaymentHeader state={state} />
        {payout && (
          <div className={styles.fold} data-ended={hasEnded} data-failed={hasFailed} inert={hasEnded}>
            <div className={styles.folded}>
              <PaymentSteps state={state} payout={payout} />
            </div>
          </div>
        )}
        {payout && order && <PaymentDetails state={state} payout={payout} order={order} />}
      </div>
    </SendStep>
  );
}
