import { HistoryMessages } from '#/l10n/history_messages';
import styles from './older_missing.module.css';

/** Stands at the end of a list that goes on, but could not be read any further. */
export function OlderMissing({ onRetry }: { onRetry: () => void }) {
  return (
    <div className={styles.end} role="status" data-key="history_older_missing">
      <p className="body-small">{HistoryMessages.olderMissing}</p>
      <button
        type="button"
        className="text-button"
        data-key="history_older_retry"
        data-ripple
        onClick={onRetry}
      >
        {HistoryMessages.olderRetry}
      </button>
    </div>
  );
}
