import type { ReactNode } from 'react';
import styles from './side_by_side.module.css';

/** Two buttons that share the width equally, or lie one below the other where one needs more than its half. */
export function SideBySide({ children }: { children: ReactNode }) {
  return <div className={styles.row}>{children}</div>;
}
