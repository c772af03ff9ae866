import type { ReactNode } from 'react';
import styles from './samples.module.css';

/** A column of samples on a page of the gallery. */
export function Samples({ children }: { children: ReactNode }) {
  return <div className={styles.samples}>{children}</div>;
}

/** One state of a component, with a line that says which. */
export function Sample({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h2 className={styles.title}>{title}</h2>
      {children}
    </section>
  );
}
