import { amountText } from '#/core/money/amount_text';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { ShrinkingLine } from '#/design_system/figures/shrinking_line';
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
  const { decimals } = swapFormattingAsset(asset);
  const unit = { decimals, ticker: asset.displayTicker };
  return (
    <div className={styles.figure} data-key={viewKey}>
      <span className={styles.label}>{label}</span>
      <bdi dir="ltr" className={styles.amount}>
        <ShrinkingLine text={amountText(amount, unit, isExact ? { displayDecimals: decimals } : {})} />
      </bdi>
    </div>
  );
}
