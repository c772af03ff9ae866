import styles from './progress_bar.module.css';

interface ProgressBarProps {
  /** From 0 to 1; null while nobody knows, and the bar runs. */
  readonly value: number | null;
  /** What a screen reader calls it. */
  readonly label: string;
  /** The accent's primary colour when left out. */
  readonly color?: string;
}

/** Fills from 0 when it appears, and moves on to each new value. */
export function ProgressBar({ value, label, color }: ProgressBarProps) {
  return (
    <div
      className={styles.track}
      style={{ color, '--value': value ?? undefined }}
      role="progressbar"
      aria-label={label}
      aria-valuenow={value === null ? undefined : Math.floor(value * 100)}
      data-running={value === null}
    />
  );
}
