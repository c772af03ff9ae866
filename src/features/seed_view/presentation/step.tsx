import type { ReactNode } from 'react';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import styles from './step.module.css';

/** A step on the way to the secrets, from its heading on. Fills its parent and scrolls. */
export function Step({ title, children }: { title: string; children: ReactNode }) {
  const heading = useStepFocus();
  return (
    <div className={styles.step}>
      <h1 ref={heading} className={styles.title} tabIndex={-1} data-takes-focus>
        {title}
      </h1>
      {children}
    </div>
  );
}
