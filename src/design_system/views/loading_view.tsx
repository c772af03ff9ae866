import { ViewMessages } from '#/l10n/view_messages';
import styles from './loading_view.module.css';

/** Bars in the place of texts that are being loaded; in its compact form one bar, as large as a short word. */
export function LoadingView({ compact = false }: { compact?: boolean }) {
  return (
    <div className={styles.view} data-compact={compact} role="progressbar" aria-label={ViewMessages.loading}>
      <div className={styles.bars}>
        <div className={styles.bar} />
        {!compact && (
          <>
            <div className={styles.bar} />
            <div className={styles.bar} />
          </>
        )}
      </div>
    </div>
  );
}
