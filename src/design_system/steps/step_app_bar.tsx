import type { ReactNode } from 'react';
import { BackButton } from '../controls/back_button';
import styles from './step_app_bar.module.css';

interface StepAppBarProps {
  /** Null while there is no way back. */
  readonly onBack: (() => void) | null;
  /** In the middle. Most steps leave it empty. */
  readonly children?: ReactNode;
}

/** The way back, over whatever the page shows. */
export function StepAppBar({ onBack, children }: StepAppBarProps) {
  return (
    <header className={styles.bar}>
      {onBack && <BackButton viewKey="app_bar_back" onTap={onBack} />}
      {children}
    </header>
  );
}
