import { AmountFormatter } from '#/core/money/amount_formatter';
import { AmountText } from '#/design_system/figures/amount_text';
import styles from './amount_line.module.css';
import type { AssetAmount } from './shown_amount';

interface AmountLineProps extends AssetAmount {
  readonly incoming: boolean;
  /** The size and weight of the text; it lies at the side where the text of its parent does. */
  readonly className?: string;
}

/** "+1.5 ZANO" in green, or "-1.5 ZANO". It fills its parent, which needn't have room for more than small text. */
export function AmountLine({ amount, asset, incoming, className = '' }: AmountLineProps) {
  const [prefix, suffix] = [incoming ? '+' : '-', ` ${asset.ticker}`];
  const text = `${prefix}${AmountFormatter.format(amount, asset, { group: true })}${suffix}`;
  return (
    <span className={styles.line} data-incoming={incoming} data-text={text}>
      <AmountText
        amount={amount}
        asset={asset}
        prefix={prefix}
        suffix={suffix}
        autoShrink
        className={`${styles.amount} ${className}`}
      />
    </span>
  );
}
