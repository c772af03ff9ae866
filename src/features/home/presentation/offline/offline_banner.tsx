import { WifiOffIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { HomeMessages } from '#/l10n/home_messages';
import styles from './offline_banner.module.css';
import { offlineWhen } from './offline_when';

interface OfflineBannerProps {
  /** When the wallet last had all that the chain knew. */
  readonly lastSyncedAt: Date | null;
  readonly retrying: boolean;
  readonly onRetry: () => void;
}

/** Says how old the figures below it are. */
export function OfflineBanner({ lastSyncedAt, retrying, onRetry }: OfflineBannerProps) {
  return (
    <div className={styles.banner} role="status" data-key="offline_banner">
      <span className={styles.sign}>
        <WifiOffIcon size={18} />
      </span>
      <div className={styles.message}>
        <div className={styles.texts}>
          <p className={styles.title}>{HomeMessages.offlineBannerTitle}</p>
          <p className={styles.body}>
            {lastSyncedAt
              ? HomeMessages.offlineBannerFrom(offlineWhen(lastSyncedAt))
              : HomeMessages.offlineBannerBody}
          </p>
        </div>
        <button
          type="button"
          className={styles.retry}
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
      </div>
    </div>
  );
}
