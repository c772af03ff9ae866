import type { ReactNode } from 'react';
import styles from './send_step.module.css';

interface SendStepProps {
  readonly header?: ReactNode;
  /** At the lower edge: a `SendCtaBar`. */
  readonly bar: ReactNode;
  /** One below the other. Scrolls when it needs more room. */
  readonly children: ReactNode;
}

/** The screen of a step that follows the form. */
export function SendStep({ header, bar, children }: SendStepProps) {
  return (
    <main className={styles.page}>
      {header}
      <div className={styles.content}>{children}</div>
      {bar}
    </main>
  );
}
