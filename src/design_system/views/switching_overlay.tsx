import { useLayoutEffect, useRef } from 'react';
import { ProgressCircle } from './progress_circle';
import styles from './switching_overlay.module.css';

interface SwitchingOverlayProps {
  readonly message: string;
  readonly viewKey?: string;
}

/** Lies over everything else in its parent and keeps it out of reach while a wallet opens, is made or deleted. */
export function SwitchingOverlay({ message, viewKey }: SwitchingOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // Touches end at the overlay; the keyboard and screen readers would pass below it.
    const reachable = [...(overlay.current?.parentElement?.children ?? [])].filter(
      (element): element is HTMLElement =>
        element instanceof HTMLElement && element !== overlay.current && !element.inert,
    );
    setInert(reachable, true);
    return () => setInert(reachable, false);
  }, []);
  return (
    <div ref={overlay} className={styles.overlay} role="alert" data-key={viewKey}>
      <ProgressCircle />
      <p className={styles.message}>{message}</p>
    </div>
  );
}

function setInert(elements: readonly HTMLElement[], inert: boolean): void {
  for (const element of elements) {
    element.inert = inert;
  }
}
