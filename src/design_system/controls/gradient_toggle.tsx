import type { Ref } from 'react';
import styles from './gradient_toggle.module.css';

interface GradientToggleProps {
  readonly ref?: Ref<HTMLButtonElement>;
  readonly value: boolean;
  /** Is given the new value. Left out: the toggle is disabled. */
  readonly onChanged?: (value: boolean) => void;
  /** What it turns on and off, for those who hear it. */
  readonly semanticLabel: string;
  readonly viewKey?: string;
}

export function GradientToggle({ ref, value, onChanged, semanticLabel, viewKey }: GradientToggleProps) {
  return (
    <button
      ref={ref}
      type="button"
      role="switch"
      className={styles.track}
      disabled={!onChanged}
      aria-checked={value}
      aria-label={semanticLabel}
      data-key={viewKey}
      onClick={() => onChanged?.(!value)}
    >
      <span className={styles.knob} />
    </button>
  );
}
