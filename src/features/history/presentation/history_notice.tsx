import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import { WifiOffIcon } from '#/design_system/icons/icons';
import { HistoryMessages } from '#/l10n/history_messages';
import styles from './history_notice.module.css';
import type { ConnectionTrouble } from './use_connection_trouble';

interface HistoryNoticeProps {
  readonly coin: CoinType;
  readonly trouble: ConnectionTrouble | null;
  /** Of the last read. */
  readonly failure: Failure | null;
}

/** Says why the rows below it don't move, if something keeps them from it. */
export function HistoryNotice({ coin, trouble, failure }: HistoryNoticeProps) {
  const reasons = {
    offline: HistoryMessages.historyOffline,
    unreachable: HistoryMessages.historyUnreachable(coin.displayName),
  };
  const reason = trouble ? reasons[trouble] : failure?.localizedMessage();
  return (
    <div role="status">
      {reason && (
        <p className={styles.notice} data-key="history_notice">
          <WifiOffIcon size={18} />
          <span>{reason}</span>
        </p>
      )}
    </div>
  );
}
