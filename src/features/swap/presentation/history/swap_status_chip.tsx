/*
 * Shows an order's status as a labelled chip, whose tone goes to the stylesheet through a data
 * attribute.
 */
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import styles from './swap_status_chip.module.css';
import { swapStatusLabel } from './swap_status_label';

/** How far an order is, in the colour of how it went. */
export function SwapStatusChip({ status }: { status: SwapOrderStatus }) {
  return (
    <span className={styles.chip} data-tone={toneOf(status)} data-key="swap_status">
      {swapStatusLabel(status)}
    </span>
  );
}

/**
 * Open orders are sorted out first, so 'over' is left for those that ended neither in success nor
 * in failure.
 */
function toneOf(status: SwapOrderStatus): 'open' | 'good' | 'bad' | 'over' {
  if (!SwapOrderStatus.isTerminal(status)) {
    return 'open';
  }
  if (status === 'success') {
    return 'good';
  }
  return status === 'failed' ? 'bad' : 'over';
}
