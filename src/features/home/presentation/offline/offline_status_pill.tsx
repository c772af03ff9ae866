import { HomeMessages } from '#/l10n/home_messages';
import { HeaderPill } from '../header/header_pill';
import styles from './offline_status_pill.module.css';

/** Takes the place of the sync chip while the device is offline, and says so to a screen reader too. */
export function OfflineStatusPill() {
  return (
    <div className={styles.status} role="status">
      <HeaderPill sign={<span className={styles.dot} />} text={HomeMessages.offline} viewKey="home_offline" />
    </div>
  );
}
