import { useState } from 'react';
import { ViewMessages } from '#/l10n/view_messages';
import styles from './progress_circle.module.css';

interface ProgressCircleProps {
  readonly size?: number;
  readonly thickness?: number;
  /** The accent's primary colour when left out. */
  readonly color?: string;
}

/** Of the style sheet. */
const turnMs = 1_000;

/** For work of unknown length. */
export function ProgressCircle({ size = 36, thickness = 4, color }: ProgressCircleProps) {
  const radius = (size - thickness) / 2;
  // All turn in step: one that takes another's place, as each figure of a sync does, goes on where that was.
  const [animationDelay] = useState(() => `${-(performance.now() % turnMs)}ms`);
  return (
    <svg
      className={styles.circle}
      width={size}
      height={size}
      fill="none"
      stroke="currentColor"
      strokeWidth={thickness}
      strokeLinecap="round"
      strokeDasharray="70 30"
      style={{ color, animationDelay }}
      role="progressbar"
      aria-label={ViewMessages.loading}
    >
      <circle cx={size / 2} cy={size / 2} r={radius} pathLength={100} />
    </svg>
  );
}
