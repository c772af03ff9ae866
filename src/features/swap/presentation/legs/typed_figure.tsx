import { groupKeypadInput } from '#/core/money/keypad_input';
import { useLongPress } from '#/design_system/controls/use_long_press';
import { LegFigure } from './leg_figure';
import styles from './typed_figure.module.css';

interface TypedFigureProps {
  /** As typed on the keypad. */
  readonly typed: string;
  readonly label: string;
  readonly ticker: string;
  readonly isInDollars?: boolean;
  readonly isTooMuch: boolean;
  readonly viewKey: string;
  /** When the figure is held. */
  readonly onPaste: () => void;
}

/** The side of a swap that the keypad writes. */
export function TypedFigure({
  typed,
  label,
  ticker,
  isInDollars = false,
  isTooMuch,
  viewKey,
  onPaste,
}: TypedFigureProps) {
  const holding = useLongPress(onPaste);
  const text = groupKeypadInput(typed) || '0';
  return (
    <output
      className={styles.typed}
      aria-label={`${label}: ${isInDollars ? `$${text}` : `${text} ${ticker}`}`}
      data-key={viewKey}
      {...holding}
    >
      <LegFigure
        text={text}
        prefix={isInDollars ? '$' : ''}
        isEmpty={typed === ''}
        isTooMuch={isTooMuch}
        hasCaret
      />
    </output>
  );
}
