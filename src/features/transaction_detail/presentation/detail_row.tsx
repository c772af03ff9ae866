import type { ReactNode } from 'react';
import styles from './detail_row.module.css';

interface DetailRowProps {
  readonly label: string;
  /** What doesn't fit into them ends in an ellipsis. */
  readonly mostLines?: number;
  /** The value. Some come from strangers: each keeps its own direction of writing. */
  readonly children: ReactNode;
}

export function DetailRow({ label, mostLines = 1, children }: DetailRowProps) {
  return (
    <div className={styles.row}>
      <dt className={styles.label}>{label}</dt>
      <dd className={styles.value}>
        <bdi className={styles.text} style={{ '--most-lines': mostLines }}>
          {children}
        </bdi>
      </dd>
    </div>
  );
}
