/*
 * Draws an order's stages as a list. One number, taken from the status, splits it: smaller indexes
 * are ticked, the equal one is the current step, larger ones are still to come.
 */
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { CheckCircleFilledIcon } from '#/design_system/icons/icons';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import styles from './swap_order_stepper.module.css';

/**
 * 'sending' gives 3, so indexes 0 to 2 are ticked and index 3 is current. A status that isn't
 * listed counts as 0, which makes the first step current and ticks none.
 */
const stages: Partial<Record<SwapOrderStatus, number>> = {
  confirming: 1,
  exchanging: 2,
  sending: 3,
  success: 4,
};

/** How far an order is, from its deposit to its payout. */
export function SwapOrderStepper({ status }: { status: SwapOrderStatus }) {
  const stage = SwapOrderStepper.stageOf(status);
  return (
    <ol className={styles.steps} data-key="swap_order_stepper">
      {SwapOrderMessages.stages.map((label, index) => (
        <li
          key={label}
          className={styles.step}
          data-done={index < stage}
          aria-current={index === stage ? 'step' : undefined}
        >
          <span className={styles.mark}>
            {index < stage ? <CheckCircleFilledIcon size={20} /> : <span className={styles.dot} />}
          </span>
          <span className={styles.label}>{label}</span>
        </li>
      ))}
    </ol>
  );
}

/** How many stages are behind it. */
SwapOrderStepper.stageOf = (status: SwapOrderStatus): number => stages[status] ?? 0;
