import { BrowserUrl } from '#/core/browser/browser_url';
import { LockIcon, LockOpenIcon } from '#/design_system/icons/icons';
import { BrowserMessages } from '#/l10n/browser_messages';
import styles from './browser_address_bar.module.css';

interface BrowserAddressBarProps {
  /** Of the page that is shown, never of one that is on its way. */
  readonly url: string;
  /** Somebody may pose as the site. */
  readonly isDoubtful?: boolean;
  readonly progress: number;
  readonly onTap: () => void;
}

/** Says whose page is on the screen, and whether somebody on the way can have changed it. */
export function BrowserAddressBar({ url, isDoubtful = false, progress, onTap }: BrowserAddressBarProps) {
  const host = BrowserUrl.hostOf(url);
  const isSecure = /^(blob:)?https:/.test(url) && !isDoubtful;
  const LockState = isSecure ? LockIcon : LockOpenIcon;
  const warning = `${host && '· '}${BrowserMessages.notSecure}`; // Some pages are no site's.
  return (
    <button
      type="button"
      className={styles.bar}
      aria-label={isSecure ? host : `${host} ${warning}`.trim()}
      data-secure={isSecure}
      data-key="browser_address"
      data-ripple
      onClick={onTap}
    >
      <LockState size={14} className={styles.lock} />
      {/* Read from its end, which tells whose it is. */}
      <span className={styles.host}>
        <bdi dir="ltr">{host}</bdi>
      </span>
      {!isSecure && <span className={styles.warning}>{warning}</span>}
      {progress < 1 && (
        <span
          className={styles.progress}
          style={{ width: `${Math.max(0.02, progress) * 100}%` }}
          data-key="browser_progress"
        />
      )}
    </button>
  );
}
