import { WifiOffIcon } from '#/design_system/icons/icons';
import styles from './history_notice.module.css';

/** Says why the rows below it don't move, if something keeps them from it. */
export function HistoryNotice({ reason }: { reason: string | null }) {
  return (
    <div role="status">
      {reason !== null && (
        <p className={styles.notice} data-key="history_notice">
          <WifiOffIcon size={18} />
          <span>{reason}</span>
        </p>
      )}
    </div>
  );
}
