import type { ReactNode } from 'react';
import styles from './lock_backdrop.module.css';

interface LockBackdropProps {
  /** Where the coloured bloom has its middle: from -1, the left or upper edge, to 1, the right or lower one. */
  readonly bloomAlignment: { readonly x: number; readonly y: number };
  readonly children: ReactNode;
}

/** Lies behind the PIN screens and the first screens of the app. Fills its parent. */
export function LockBackdrop({ bloomAlignment: { x, y }, children }: LockBackdropProps) {
  return (
    <div
      className={styles.backdrop}
      style={{ '--bloom-x': `${50 + 50 * x}%`, '--bloom-y': `${50 + 50 * y}%` }}
    >
      {children}
    </div>
  );
}
