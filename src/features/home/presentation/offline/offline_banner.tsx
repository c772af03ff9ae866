/*
 * Fills the home's banner with the text and the button for a device without a connection. It keeps
 * no state: the caller says when the last sync was and whether a check is running, and gets the
 * tap on the button. The button is disabled during a check, so a second tap doesn't start another.
 */
import { WifiOffIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { HomeMessages } from '#/l10n/home_messages';
import { HomeBanner } from './home_banner';
import styles from './home_banner.module.css';
import { offlineWhen } from './offline_when';

interface OfflineBannerProps {
  /** When the wallet last had all that the chain knew. */
  readonly lastSyncedAt: Date | null;
  /** There are no figures yet. Default: false. */
  readonly isUnread?: boolean;
  readonly retrying: boolean;
  readonly onRetry: () => void;
}

/** Says how old the figures below it are. */
export function OfflineBanner({ lastSyncedAt, isUnread = false, retrying, onRetry }: OfflineBannerProps) {
  // A known sync time wins over isUnread, which only chooses between the two texts without a time.
  // Both labels of the button stay in the markup, and data-shown marks the one that counts.
  return (
    <HomeBanner
      icon={WifiOffIcon}
      title={HomeMessages.offlineBannerTitle}
      body={
        lastSyncedAt
          ? HomeMessages.offlineBannerFrom(offlineWhen(lastSyncedAt))
          : isUnread
            ? HomeMessages.nodeBannerUnread
            : HomeMessages.offlineBannerBody
      }
      viewKey="offline_banner"
    >
      <button
        type="button"
        className={styles.button}
        disabled={retrying}
        data-key="offline_banner_retry"
        data-ripple
        onClick={onRetry}
      >
        <span className={styles.label} data-shown={!retrying}>
          {HomeMessages.offlineBannerRetry}
        </span>
        <span className={styles.label} data-shown={retrying}>
          <ProgressCircle size={13} thickness={2} color="currentColor" />
          {HomeMessages.offlineBannerChecking}
        </span>
      </button>
    </HomeBanner>
  );
}
