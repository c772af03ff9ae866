import type { ReactNode } from 'react';
import styles from './zareri_background.module.css';

/** Fills its parent with the page colour of the accent. */
export function ZareriBackground({ children }: { children: ReactNode }) {
  return <div className={styles.background}>{children}</div>;
}
