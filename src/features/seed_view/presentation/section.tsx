import type { ReactNode } from 'react';
import styles from './section.module.css';

interface SectionProps {
  readonly title: string;
  readonly description: string;
  readonly isSecret: boolean;
  /** Stands at the end of the title's line. */
  readonly control?: ReactNode;
  readonly children: ReactNode;
}

/** One of the things that make up a wallet, with what it is good for. */
export function Section({ title, description, isSecret, control, children }: SectionProps) {
  return (
    <section className={styles.section} aria-label={title} data-secret={isSecret}>
      <div className={styles.head}>
        <h2 className={styles.title}>{title}</h2>
        {control}
      </div>
      <p className={styles.description}>{description}</p>
      {children}
    </section>
  );
}
