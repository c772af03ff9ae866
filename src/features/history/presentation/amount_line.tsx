import { amountOrDots } from '#/core/money/hidden_amount';
import { AmountText } from '#/design_system/figures/amount_text';
import styles from './amount_line.module.css';
import type { AssetAmount } from './shown_amount';

interface AmountLineProps extends AssetAmount {
  readonly incoming: boolean;
  /** Shows dots in place of the digits. */
  readonly hidden?: boolean;
  /** The size and weight of the text; it lies at the side where the text of its parent does. */
  readonly className?: string;
}

/**
 * "+1.5 ZANO" in green, or "-1.5 ZANO". It fills its parent, which needn't have room for more than small text. Nothing where
 * nothing has left, as with a call that was never sent.
 */
export function AmountLine({ amount, asset, incoming, hidden = false, className = '' }: AmountLineProps) {
  if (!incoming && amount === 0n) {
    return null;
  }
  const [prefix, suffix] = [incoming ? '+' : '-', ` ${asset.ticker}`];
  const text = `${prefix}${amountOrDots(amount, asset, hidden)}${suffix}`;
  return (
    <span className={styles.line} data-incoming={incoming} data-text={text}>
      <AmountText
        amount={amount}
        asset={asset}
        prefix={prefix}
        suffix={suffix}
        hidden={hidden}
        autoShrink
        className={`${styles.amount} ${className}`}
      />
    </span>
  );
}
