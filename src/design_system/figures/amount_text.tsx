import type { Unit } from '#/core/money/amount_formatter';
import { amountOrDots } from '#/core/money/hidden_amount';
import styles from './amount_text.module.css';
import { ShrinkingLine } from './shrinking_line';

interface AmountTextProps {
  readonly amount: bigint;
  readonly asset: Unit;
  readonly prefix?: string;
  readonly suffix?: string;
  /** Shows dots in place of the digits. */
  readonly hidden?: boolean;
  /** Draws the text smaller where it doesn't fit, down to a size of 12. */
  readonly autoShrink?: boolean;
  /** The style of the text. It lies at the side where the text of its parent does. */
  readonly className?: string;
}

/**
 * An amount on one line, with an ellipsis at the end where there is no room:
 *
 *     <AmountText amount={5n} asset={asset} prefix="≈ " suffix=" ZANO" autoShrink className="display-large" />
 */
export function AmountText({
  amount,
  asset,
  prefix = '',
  suffix = '',
  hidden = false,
  autoShrink = false,
  className = '',
}: AmountTextProps) {
  const text = `${prefix}${amountOrDots(amount, asset, hidden)}${suffix}`;
  return (
    <span className={`${styles.amount} ${className}`}>
      {autoShrink ? <ShrinkingLine text={text} /> : text}
    </span>
  );
}
