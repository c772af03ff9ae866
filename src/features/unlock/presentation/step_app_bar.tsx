import type { ReactNode } from 'react';
import { ArrowLeftIcon } from '#/design_system/icons/first_icons';
import { KitMessages } from '#/l10n/kit_messages';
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
      {onBack && (
        <button
          type="button"
          className="icon-button"
          title={KitMessages.back}
          aria-label={KitMessages.back}
          data-key="app_bar_back"
          data-ripple
          onClick={onBack}
        >
          <ArrowLeftIcon />
        </button>
      )}
      {children}
    </header>
  );
}
