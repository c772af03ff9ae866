import type { SwapAsset } from '#/core/swaps/swap_asset';
import { ShrinkingLine } from '#/design_system/figures/shrinking_line';
import { swapAmountText } from '../parts/swap_amount_text';
import styles from './order_amount.module.css';

interface OrderAmountProps {
  readonly label: string;
  readonly amount: bigint;
  readonly asset: SwapAsset;
  /** With every digit: it has to be met to the last one. */
  readonly isExact?: boolean;
  readonly viewKey: string;
}

/** The figure that an order is about. */
export function OrderAmount({ label, amount, asset, isExact = false, viewKey }: OrderAmountProps) {
  return (
    <div className={styles.figure} data-key={viewKey}>
      <span className={styles.label}>{label}</span>
      <bdi dir="ltr" className={styles.amount}>
        <ShrinkingLine text={swapAmountText(amount, asset, { isExact })} />
      </bdi>
    </div>
  );
}
