import type { ReactNode } from 'react';
import styles from './second_line.module.css';

/** Below a value: which token it is that the wallet doesn't know. */
export function SecondLine({ children }: { children: ReactNode }) {
  return (
    <span className={styles.line}>
      <span className={styles.dot}>{' · '}</span>
      {children}
    </span>
  );
}
