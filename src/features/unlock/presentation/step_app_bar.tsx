import { ArrowLeftIcon } from '#/design_system/icons/icons';
import { KitMessages } from '#/l10n/kit_messages';
import styles from './step_app_bar.module.css';

/** Nothing but the way back, over whatever the page shows; left out while there is none. */
export function StepAppBar({ onBack }: { onBack: (() => void) | null }) {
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
    </header>
  );
}
