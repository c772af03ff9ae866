/*
 * Draws the cover of a page that needs a connection: picture, title, text, a button to try again
 * and, where the caller gives a callback, one to go back. It keeps no state and reports both taps
 * to its parent. The title can't be reached with Tab but takes focus from code, and the gate finds
 * it by its data-takes-focus mark.
 */
import { BackButton } from '#/design_system/controls/back_button';
import { RefreshIcon } from '#/design_system/icons/first_icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { OfflineMessages } from '#/l10n/offline_messages';
import { NoWifiTile } from './no_wifi_tile';
import styles from './offline_view.module.css';

interface OfflineViewProps {
  /**
   * Disables the button besides changing its icon and label, so that a tap during a check does
   * nothing.
   */
  readonly retrying: boolean;
  readonly onRetry: () => void;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
  /** Keeps clear of the app's tab bar. */
  readonly overTabBar: boolean;
}

/** Fills its parent and covers all that lies there. */
export function OfflineView({ retrying, onRetry, onBack, overTabBar }: OfflineViewProps) {
  // data-over-tab-bar is written as "true" or "false" in either case, so a style has to match its
  // value and not just its presence.
  return (
    <div className={styles.view} data-over-tab-bar={overTabBar} data-key="offline_view">
      <div className={styles.content}>
        <NoWifiTile />
        <h1 className={styles.title} tabIndex={-1} data-takes-focus>
          {OfflineMessages.title}
        </h1>
        <p className={styles.body}>{OfflineMessages.body}</p>
        <button
          type="button"
          className={styles.retry}
          disabled={retrying}
          data-key="offline_try_again"
          data-ripple
          onClick={onRetry}
        >
          {retrying ? (
            <ProgressCircle size={16} thickness={2} />
          ) : (
            <RefreshIcon size={17} strokeWidth={2.2} />
          )}
          {retrying ? OfflineMessages.checking : OfflineMessages.tryAgain}
        </button>
      </div>
      {onBack && (
        <div className={styles.back}>
          <BackButton viewKey="offline_back" onTap={onBack} />
        </div>
      )}
    </div>
  );
}
