import styles from './step_bar.module.css';

export interface StepPosition {
  readonly count: number;
  /** From 0. */
  readonly index: number;
}

/** How far the person has come. */
export function StepBar({ count, index }: StepPosition) {
  return (
    <div className={styles.bar} role="img" aria-label={`${index + 1} / ${count}`}>
      {Array.from({ length: count }, (_, step) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the bars are all alike.
        <span key={step} data-reached={step <= index} />
      ))}
    </div>
  );
}
