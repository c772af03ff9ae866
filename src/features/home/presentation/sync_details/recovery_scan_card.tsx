/*
 * Draws the tappable notice about a restore that is still running: a percentage, a bar and a line
 * of times. The progress is settled once and feeds both the percentage and the bar, and a local
 * helper words the remaining time.
 */
import { SearchIcon } from '#/design_system/icons/icons';
import { NoticeCard } from '#/design_system/surfaces/notice_card';
import { ProgressBar } from '#/design_system/views/progress_bar';
import { HomeMessages } from '#/l10n/home_messages';
import { elapsedText } from './elapsed_text';
import { percentText } from './percent_text';
import styles from './recovery_scan_card.module.css';
import type { SyncFigures } from './sync_figures';

interface RecoveryScanCardProps {
  readonly sync: SyncFigures;
  readonly onTap: () => void;
}

/** Says that a restored wallet is still incomplete. */
export function RecoveryScanCard({ sync, onTap }: RecoveryScanCardProps) {
  const { syncStatus: status, syncElapsed: elapsed, syncEta: eta, syncDisplayProgress } = sync;
  // The cap keeps the card from claiming 100% while it is still up: 0.997 becomes 0.99 and reads
  // 99%. Below 0.01 the figure is left out, so it never reads 0%.
  const progress = Math.min(Math.max(syncDisplayProgress ?? status.progress, 0), 0.99);
  return (
    <NoticeCard
      icon={SearchIcon}
      title={HomeMessages.recoveryTitle}
      figure={progress * 100 >= 1 ? { text: percentText(progress, status) } : undefined}
      body={HomeMessages.recoveryBody}
      onTap={onTap}
      viewKey="home_recovery_card"
    >
      <ProgressBar value={progress > 0 ? progress : null} label={HomeMessages.recoveryTitle} />
      <span className={styles.times}>
        {elapsed !== null && <span>{HomeMessages.recoveryStatusElapsed(elapsedText(elapsed))}</span>}
        <span>
          {eta === null
            ? HomeMessages.recoveryEstimating
            : HomeMessages.recoveryStatusRoughEta(durationText(eta))}
        </span>
      </span>
    </NoticeCard>
  );
}

/** "<1m", "12m", "2h 5m" */
function durationText(ms: number): string {
  // Both divisions drop the remainder: 7,530,000 ms are 125 minutes and read 2h 5m.
  const minutes = Math.trunc(ms / 60_000);
  if (minutes < 1) {
    return '<1m';
  }
  return minutes < 60 ? `${minutes}m` : `${Math.trunc(minutes / 60)}h ${minutes % 60}m`;
}
