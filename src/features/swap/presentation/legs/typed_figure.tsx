import { groupKeypadInput } from '#/core/money/keypad_input';
import { useLongPress } from '#/design_system/controls/use_long_press';
import { LegFigure } from './leg_figure';
import styles from './typed_figure.module.css';
import { useFigureInSight } from './use_figure_in_sight';

interface TypedFigureProps {
  /** As typed on the keypad. */
  readonly typed: string;
  readonly label: string;
  readonly ticker: string;
  /** Of the money in which it is typed, with the blank that belongs behind it. Left out: it is typed in coins. */
  readonly symbol?: string;
  readonly isTooMuch: boolean;
  readonly viewKey: string;
  /** When the figure is held. */
  readonly onPaste: () => void;
}

/** The amount that the keypad writes. */
export function TypedFigure({ typed, label, ticker, symbol, isTooMuch, viewKey, onPaste }: TypedFigureProps) {
  const holding = useLongPress(onPaste);
  const figure = useFigureInSight(typed);
  const text = groupKeypadInput(typed) || '0';
  return (
    <output
      ref={figure}
      className={styles.typed}
      aria-label={`${label}: ${symbol ? `${symbol}${text}` : `${text} ${ticker}`}`}
      data-key={viewKey}
      {...holding}
    >
      <LegFigure text={text} prefix={symbol} isEmpty={typed === ''} isTooMuch={isTooMuch} hasCaret />
    </output>
  );
}
