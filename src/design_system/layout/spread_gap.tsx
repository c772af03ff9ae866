import type { ReactNode } from 'react';
import styles from './spread_column.module.css';

export interface SpreadGapProps {
  readonly min: number;
  readonly max: number;
  /** A drawing that stretches with the gap, such as the line between two steps. */
  readonly children?: ReactNode;
}

/** An elastic gap, directly inside a `SpreadColumn`. */
export function SpreadGap({ min, max, children }: SpreadGapProps) {
  return (
    <div
      className={styles.gap}
      style={{ '--min': `${min}px`, '--max': `${max}px`, flexGrow: max - min }}
      data-spread-gap
    >
      {children}
    </div>
  );
}
