import type { ReactNode } from 'react';
import styles from './stacked_row.module.css';

interface StackedRowProps {
  readonly label: ReactNode;
  readonly labelId?: string;
  readonly viewKey?: string;
  readonly children: ReactNode;
}

/** A line of `SendInfoCard` whose value needs all of its width. */
export function StackedRow({ label, labelId, viewKey, children }: StackedRowProps) {
  return (
    <div className={styles.row} data-key={viewKey}>
      <dt id={labelId} className={styles.label}>
        {label}
      </dt>
      <dd className={styles.value}>{children}</dd>
    </div>
  );
}
