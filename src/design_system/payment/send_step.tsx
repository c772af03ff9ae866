import type { ReactNode } from 'react';
import { PullToRefresh } from '../controls/pull_to_refresh';
import styles from './send_step.module.css';

interface SendStepProps {
  readonly header?: ReactNode;
  /** At the lower edge: a `SendCtaBar`. */
  readonly bar?: ReactNode;
  /** Left out: the content can't be pulled. */
  readonly onRefresh?: () => Promise<void>;
  /** One below the other. Scrolls when it needs more room. */
  readonly children: ReactNode;
}

/** A screen on which money is spent, such as the steps that follow the form of a payment. */
export function SendStep({ header, bar, onRefresh, children }: SendStepProps) {
  const content = <div className={styles.content}>{children}</div>;
  return (
    <main className={styles.page}>
      {header}
      {onRefresh ? (
        <div className={styles.pulled}>
          <PullToRefresh onRefresh={onRefresh}>{content}</PullToRefresh>
        </div>
      ) : (
        content
      )}
      {bar}
    </main>
  );
}
