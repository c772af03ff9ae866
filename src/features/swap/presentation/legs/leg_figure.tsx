import { ScaleDown } from '#/design_system/layout/scale_down';
import styles from './leg_figure.module.css';

export interface LegFigureProps {
  readonly text: string;
  /** In quieter letters before it: "$", "≈ ". */
  readonly prefix?: string;
  /** It stands for nothing yet. */
  readonly isEmpty: boolean;
  readonly isTooMuch: boolean;
  /** A caret says that the keypad writes here. */
  readonly hasCaret?: boolean;
  /** A newer one is on its way. */
  readonly isOld?: boolean;
}

/** Longer ones get a line of their own, or nobody could read them. */
const longestBeside = 16;

/** The amount of one side, as large as there is room for. */
export function LegFigure({
  text,
  prefix = '',
  isEmpty,
  isTooMuch,
  hasCaret = false,
  isOld = false,
}: LegFigureProps) {
  return (
    <span
      className={styles.figure}
      data-empty={isEmpty}
      data-long={text.length > longestBeside}
      data-too-much={isTooMuch}
      data-old={isOld}
    >
      <ScaleDown>
        <bdi dir="ltr" className={styles.amount}>
          {prefix && <span className={styles.prefix}>{prefix}</span>}
          {text}
          {hasCaret && <span className={styles.caret} />}
        </bdi>
      </ScaleDown>
    </span>
  );
}
