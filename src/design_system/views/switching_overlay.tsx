import { useRef } from 'react';
import { ProgressCircle } from './progress_circle';
import styles from './switching_overlay.module.css';
import { useCovering } from './use_covering';

interface SwitchingOverlayProps {
  readonly message: string;
  readonly viewKey?: string;
}

/** Lies over everything else in its parent and keeps it out of reach while a wallet opens, is made or deleted. */
export function SwitchingOverlay({ message, viewKey }: SwitchingOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null);
  useCovering(overlay);
  return (
    <div ref={overlay} className={styles.overlay} role="alert" data-key={viewKey}>
      <ProgressCircle color="#2f9dff" />
      <p className={styles.message}>{message}</p>
    </div>
  );
}
