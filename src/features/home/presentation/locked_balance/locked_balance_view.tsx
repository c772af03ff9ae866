/*
 * Lays out a locked balance: the amounts, the time left with its progress, the confirmations and a
 * fixed explanation. The wording comes from the functions that also feed the screen reader's
 * lines, while this view adds the running clock and the layout. One reading of the clock goes into
 * both the estimate and the progress bar, so they agree in each render.
 */
import type { LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import { GlassButton } from '#/design_system/controls/glass_button';
import { LockIcon } from '#/design_system/icons/icons';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { ProgressBar } from '#/design_system/views/progress_bar';
import { HomeMessages } from '#/l10n/home_messages';
import { useNow } from '#/toolkit/use_now';
import {
  availableAmountsText,
  lockedAmountsText,
  lockedConfirmationsText,
  lockedEtaText,
} from './locked_balance_texts';
import styles from './locked_balance_view.module.css';

interface LockedBalanceViewProps {
  readonly summary: LockedBalanceSummary;
  /**
   * Masks the two lines of amounts; the estimate, the progress and the confirmations stay
   * readable.
   */
  readonly hideAmounts: boolean;
  readonly onClose: () => void;
}

/** What can be sent now, what can't be yet, until when, and why. */
export function LockedBalanceView({ summary, hideAmounts, onClose }: LockedBalanceViewProps) {
  // Without a sample there is nothing to count down, so the clock is asked to run only where there
  // is one.
  const now = useNow(summary.sample !== null);
  // Null leaves out the progress bar along with the text, so progressAt is asked only when there
  // is an estimate.
  const eta = lockedEtaText(summary, now);
  // Has a condition of its own below: for a coin that needs one confirmation this is null while
  // the estimate can still be shown.
  const confirmations = lockedConfirmationsText(summary);
  return (
    <div className={styles.view}>
      <IconBadge icon={LockIcon} color="var(--warning)" />
      <p className={styles.caption}>{HomeMessages.lockedAvailable}</p>
      <p className={styles.available} data-key="locked_available">
        {availableAmountsText(summary, hideAmounts)}
      </p>
      <p className={styles.locked} data-key="locked_amounts">
        {lockedAmountsText(summary, hideAmounts)}
      </p>
      {eta && (
        <div className={styles.progress}>
          <ProgressBar
            value={summary.progressAt(now)}
            label={HomeMessages.lockedBadgeHint}
            color="var(--warning)"
          />
          <p className={styles.eta} data-key="locked_eta">
            {eta}
          </p>
        </div>
      )}
      {confirmations && (
        <p className={styles.confirmations} data-key="locked_confirmations">
          {confirmations}
        </p>
      )}
      <div className={styles.explanation}>
        <h2 className="title-medium">{HomeMessages.lockedWhyTitle}</h2>
        <p className="body-medium">{HomeMessages.lockedWhyBody}</p>
      </div>
      <GlassButton
        label={HomeMessages.gotIt}
        variant="secondary"
        expand
        onPressed={onClose}
        viewKey="locked_close"
      />
    </div>
  );
}
