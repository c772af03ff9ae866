import { type ReactNode, useCallback, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { activityDayLabel } from '#/design_system/figures/activity_time';
import { LazyList } from '#/design_system/layout/lazy_list';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { ActivityEmpty } from './activity_empty';
import styles from './activity_list.module.css';
import { transferKey } from './dedupe_transfers';
import { OlderMissing } from './older_missing';
import type { OlderRows } from './older_rows';
import { ActivityDayHeaderEntry, type ActivityEntry, sectionActivityByDay } from './section_activity_by_day';
import { TransactionRow } from './transaction_row';
import { useRetryGestures } from './use_retry_gestures';

interface ActivityListProps {
  readonly items: readonly ActivityItem[];
  /** What they were found by. Another search begins at its first row. */
  readonly query: string;
  readonly newTxIds: ReadonlySet<string>;
  /** By transaction, for the rows to show. */
  readonly notes: ReadonlyMap<string, string>;
  readonly now: Date;
  /** Stands above the rows. */
  readonly notice: ReactNode;
  readonly older: OlderRows;
  readonly onLoadOlder: () => void;
  readonly onOpen: (item: ActivityItem) => void;
  readonly onReceive: () => void;
}

/** So far above the end, the next rows are asked for. */
const pagingDistancePx = 240;

/** Rows below the days that they happened on. Older ones come as the user gets there. */
export function ActivityList({
  items,
  query,
  newTxIds,
  notes,
  now,
  notice,
  older,
  onLoadOlder,
  onOpen,
  onReceive,
}: ActivityListProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const entries = useMemo(() => sectionActivityByDay(items, now), [items, now]);
  const build = useCallback(
    (entry: ActivityEntry) =>
      entry instanceof ActivityDayHeaderEntry ? (
        <h2 className={styles.day}>{activityDayLabel(entry.day, now)}</h2>
      ) : (
        <div className={styles.row}>
          <TransactionRow
            item={entry.item}
            isNew={newTxIds.has(entry.item.transfer.txId)}
            note={notes.get(entry.item.transfer.txId)}
            now={now}
            groupedTime
            // The address of its page is made of the id.
            onTap={entry.item.transfer.txId ? () => onOpen(entry.item) : undefined}
          />
        </div>
      ),
    [newTxIds, notes, now, onOpen],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: each search begins anew.
  useLayoutEffect(() => {
    scroller.current?.scrollTo(0, 0);
  }, [query]);

  const loadOlderNearEnd = () => {
    if (scroller.current) {
      const { scrollHeight, clientHeight, scrollTop } = scroller.current;
      if (scrollHeight - clientHeight - scrollTop <= pagingDistancePx) {
        onLoadOlder();
      }
    }
  };
  const fillScreen = useEffectEvent(loadOlderNearEnd);
  // A page can be too short to scroll, and nothing is asked for while another read runs.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new list of rows may be too short again.
  useLayoutEffect(() => {
    if (older === 'ready') {
      fillScreen();
    }
  }, [older, items]);
  useRetryGestures(scroller, older === 'failed', loadOlderNearEnd);

  const isLoading = older === 'loading' || (older === 'ready' && items.length === 0);
  return (
    <LazyList
      entries={entries}
      keyOf={keyOf}
      build={build}
      estimatedHeight={78}
      scroller={scroller}
      onScroll={older === 'ready' ? loadOlderNearEnd : undefined}
      className={styles.list}
      header={notice}
      footer={
        isLoading ? (
          <div className={styles.loading}>
            <ProgressCircle size={24} thickness={3} />
          </div>
        ) : older === 'failed' ? (
          <OlderMissing onRetry={onLoadOlder} />
        ) : (
          items.length === 0 && (
            <div className={styles.empty} role="status">
              <ActivityEmpty onReceive={onReceive} />
            </div>
          )
        )
      }
    />
  );
}

function keyOf(entry: ActivityEntry): string {
  return entry instanceof ActivityDayHeaderEntry
    ? `day of ${transferKey(entry.first.transfer)}`
    : transferKey(entry.item.transfer);
}
