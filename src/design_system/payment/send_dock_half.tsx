import type { ReactNode } from 'react';
import styles from './send_dock_half.module.css';

/** In the middle of its half of a `SendDockPanel`, and never wider than that. */
export function SendDockHalf({ children }: { children: ReactNode }) {
  return <div className={styles.half}>{children}</div>;
}
