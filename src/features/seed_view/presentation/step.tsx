import type { ReactNode } from 'react';
import styles from './step.module.css';

/** A step on the way to the secrets, from its heading on. Fills its parent and scrolls. */
export function Step({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className={styles.step}>
      <h1 className={styles.title} tabIndex={-1} data-takes-focus>
        {title}
      </h1>
      {children}
    </div>
  );
}
