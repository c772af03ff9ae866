/*
 * Labels an order with its status and a tone for the stylesheet.
 */
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import { rampOrderStatus } from '../texts/ramp_order_texts';
import styles from './status_chip.module.css';

export function StatusChip({ order }: { order: RampOrderRecord }) {
  return (
    <span className={styles.chip} data-tone={toneOf(order)}>
      {rampOrderStatus(order)}
    </span>
  );
}

function toneOf({ awaitsDeposit, depositMismatch, state }: RampOrderRecord): string | undefined {
  // Checked first, so an order that needs the user keeps 'over' even when its state is 'completed'
  // or 'failed'.
  if (awaitsDeposit || depositMismatch || state === 'requoteRequired') {
    return 'over';
  }
  return state === 'completed' ? 'good' : state === 'failed' ? 'bad' : undefined;
}
