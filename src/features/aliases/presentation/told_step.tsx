import type { ReactNode } from 'react';
import styles from './step.module.css';
import { StepHeading } from './step_heading';

interface ToldStepProps {
  readonly picture: ReactNode;
  readonly title: string;
  readonly body: string;
  /** Below the texts. */
  readonly notice?: ReactNode;
  /** At the end of the page. */
  readonly action?: ReactNode;
}

/** A step that asks for nothing. */
export function ToldStep({ picture, title, body, notice, action }: ToldStepProps) {
  return (
    <div className={styles.step}>
      <div className={styles.told}>
        {picture}
        <StepHeading title={title} body={body} />
        {notice}
      </div>
      {action}
    </div>
  );
}
