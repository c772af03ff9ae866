import { ProgressCircle } from '#/design_system/views/progress_circle';
import styles from './waiting_step.module.css';

/** Until the next page is there. */
export function WaitingStep() {
  return (
    <div className={styles.step}>
      <ProgressCircle />
    </div>
  );
}
