import { groupKeypadInput } from '#/core/money/keypad_input';
import { useLongPress } from '#/design_system/controls/use_long_press';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { SendMessages } from '#/l10n/send_messages';
import styles from './amount_figure.module.css';

interface AmountFigureProps {
  /** As typed on the keypad. */
  readonly input: string;
  readonly prefix: string;
  /** Empty for dollars, which have a sign. */
  readonly ticker: string;
  readonly isTooMuch: boolean;
  /** When the figure is held. Left out: not now. */
  readonly onPaste?: () => void;
  readonly viewKey?: string;
}

/** As large as there is room for. */
export function AmountFigure({
  input,
  prefix,
  ticker,
  isTooMuch,
  onPaste,
  viewKey = 'send_amount_figure',
}: AmountFigureProps) {
  const holding = useLongPress(() => onPaste?.());
  return (
    <output
      className={styles.figure}
      aria-label={SendMessages.amount}
      data-empty={input === ''}
      data-too-much={isTooMuch}
      data-key={viewKey}
      {...holding}
    >
      {/* A new one each time: in the middle, a longer one begins further left, and nothing is to move. */}
      <ScaleDown key={`${prefix}${input}${ticker}`}>
        <bdi dir="ltr" className={styles.amount}>
          {prefix}
          {groupKeypadInput(input) || '0'}
          {ticker && ' '}
          <span className={styles.ticker}>{ticker}</span>
        </bdi>
      </ScaleDown>
    </output>
  );
}
