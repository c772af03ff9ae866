import { useMemo } from 'react';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { groupActivity } from '#/core/wallet/group_activity';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { glideChildren } from '#/design_system/layout/glide_children';
import { dedupeTransfers, transferKey } from '#/features/history/presentation/dedupe_transfers';
import { TransactionRow } from '#/features/history/presentation/transaction_row';
import { HomeMessages } from '#/l10n/home_messages';
import { useNow } from '#/toolkit/use_now';
import styles from './recent_activity_section.module.css';

interface RecentActivitySectionProps {
  readonly transfers: readonly WalletTransfer[];
  /** Nobody could be asked for them. */
  readonly unavailable: boolean;
  /** Some may still be found. */
  readonly sought: boolean;
  readonly offline: boolean;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  readonly actions: {
    viewAll(): void;
    open(item: ActivityItem): void;
  };
}

const most = 5;
/** "2m ago" has to move on while nothing else does. */
const refreshMs = 15_000;

/** The last things that happened in the wallet. */
export function RecentActivitySection({
  transfers,
  unavailable,
  sought,
  offline,
  hidden,
  actions,
}: RecentActivitySectionProps) {
  const items = useMemo(() => groupActivity(dedupeTransfers(transfers)).slice(0, most), [transfers]);
  const now = useNow(items.length > 0, refreshMs);
  return (
    <section ref={glideChildren} className={styles.section}>
      <div className={styles.heading}>
        <h2 className="title-medium">{HomeMessages.recentActivity}</h2>
        <button type="button" className={styles.all} data-key="home_view_all" onClick={actions.viewAll}>
          {HomeMessages.viewAll}
        </button>
      </div>
      {items.map((item) => (
        <TransactionRow
          key={transferKey(item.transfer)}
          item={item}
          now={now}
          hideAmounts={hidden}
          // The address of its page is made of the id.
          onTap={item.transfer.txId ? () => actions.open(item) : undefined}
        />
      ))}
      {/* Below them, so that they stay where they are. */}
      {offline && (
        <p className={styles.note} data-key="offline_activity_note">
          {HomeMessages.activityOffline}
        </p>
      )}
      {items.length === 0 && !offline && (
        <p className={styles.note} data-key="home_no_activity">
          {unavailable
            ? HomeMessages.activityUnavailable
            : sought
              ? HomeMessages.activitySought
              : HomeMessages.noActivity}
        </p>
      )}
    </section>
  );
}
