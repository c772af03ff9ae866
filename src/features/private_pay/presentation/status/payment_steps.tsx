/*
 * Turns the state of a payment into an ordered list of four stages, the last two worded after the
 * payout's asset and network. One number, the current stage, decides everything: stages below it
 * get a check mark, the stage itself a progress ring, later ones an empty ring.
 */
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { CheckCircleFilledIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import type { PrivatePayPayout } from '../../domain/private_pay_payout';
import type { PrivatePayState } from '../private_pay_state';
import styles from './payment_steps.module.css';

/**
 * A status that isn't listed counts as stage 1. Success is 4, one past the last index, so all four
 * stages are checked and none is in progress.
 */
const stepsByStatus: Partial<Record<SwapOrderStatus, number>> = { exchanging: 2, sending: 3, success: 4 };

interface PaymentStepsProps {
  readonly state: PrivatePayState;
  readonly payout: PrivatePayPayout;
}

/** How far the payment has come. */
export function PaymentSteps({ state, payout }: PaymentStepsProps) {
  const { isDepositInDoubt, status } = state;
  // Doubt about the deposit outweighs the status: even while exchanging, stage 0 stays in progress
  // and nothing is checked.
  const current = isDepositInDoubt ? 0 : (stepsByStatus[status] ?? 1);
  const labels = [
    PrivatePayMessages.stageSent,
    PrivatePayMessages.stageReceived,
    PrivatePayMessages.privatePayStageConverted(payout.asset.displayTicker),
    PrivatePayMessages.privatePayStageDelivered(payout.network.displayName),
  ];
  return (
    <ol className={styles.steps}>
      {labels.map((label, index) => (
        <li
          key={label}
          className={styles.step}
          data-done={index < current}
          data-key={`private_pay_stage_${index}`}
          aria-current={index === current ? 'step' : undefined}
        >
          <span className={styles.mark} aria-hidden="true">
            {index < current && <CheckCircleFilledIcon size={22} />}
            {index === current && <ProgressCircle size={18} thickness={2.5} />}
            {index > current && <span className={styles.ring} />}
          </span>
          <span className={styles.label}>{label}</span>
        </li>
      ))}
    </ol>
  );
}
