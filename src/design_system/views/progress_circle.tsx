import styles from './progress_circle.module.css';

/** For work of unknown length. */
export function ProgressCircle() {
  return <div className={styles.circle} role="progressbar" aria-label="Loading" />;
}
