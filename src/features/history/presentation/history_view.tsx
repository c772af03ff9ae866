import { useMemo, useState } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { UnexpectedFailure } from '#/core/error/failures';
import type { ConnectionTrouble } from '#/core/session/use_connection_trouble';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { groupActivity } from '#/core/wallet/group_activity';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { PullToRefresh } from '#/design_system/controls/pull_to_refresh';
import { SearchField } from '#/design_system/controls/search_field';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { ErrorView } from '#/design_system/views/error_view';
import { LoadingView } from '#/design_system/views/loading_view';
import { WalletSyncingOverlay } from '#/design_system/views/wallet_syncing_overlay';
import { HistoryMessages } from '#/l10n/history_messages';
import { ActivityList } from './activity_list';
import { HistoryNotice } from './history_notice';
import { historyRowMatches, type SearchableRow } from './history_row_matches';
import type { HistoryState } from './history_state';
import styles from './history_view.module.css';
import { olderRowsOf } from './older_rows';
import { standstillReason } from './standstill_reason';
import { useReadFailures } from './use_read_failures';

export interface HistoryActions {
  readonly retry: () => void;
  /** Resolves when the newest rows have been read, or could not be. */
  readonly refresh: () => Promise<void>;
  readonly loadOlder: () => void;
  readonly open: (item: ActivityItem) => void;
  readonly receive: () => void;
}

/** What the user knows about transactions, by their id. */
export interface SearchTexts {
  readonly recipients: ReadonlyMap<
    string,
    Pick<SearchableRow, 'recipientAddress' | 'recipientAlias' | 'contactLabel'>
  >;
  readonly notes: ReadonlyMap<string, string>;
}

interface HistoryViewProps {
  readonly coin: CoinType;
  readonly state: HistoryState;
  readonly searchTexts: SearchTexts;
  readonly trouble: ConnectionTrouble | null;
  readonly now: Date;
  readonly actions: HistoryActions;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
}

const nothingNoted: ReadonlyMap<string, string> = new Map();

/** All that moved in the wallet, newest first, with a search through the rows that are loaded. */
export function HistoryView({ coin, state, searchTexts, trouble, now, actions, onBack }: HistoryViewProps) {
  const [query, setQuery] = useState('');
  const isSearching = query.trim() !== '';
  const { status, transfers, newTxIds, syncStatus, hasSyncedOnce } = state;
  const failures = useReadFailures(state);
  const items = useMemo(() => groupActivity(transfers), [transfers]);
  const found = useMemo(
    () => (isSearching ? items.filter(({ transfer }) => matches(query, transfer.txId, searchTexts)) : items),
    [items, isSearching, query, searchTexts],
  );
  const reason = standstillReason(coin, trouble, failures.newest);
  const isCatchingUp = !hasSyncedOnce && !(syncStatus instanceof SyncedSyncStatus) && trouble === null;
  return (
    <ZareriBackground>
      <main className={styles.page}>
        {onBack ? (
          <PushScreenHeader title={HistoryMessages.activity} onBack={onBack} />
        ) : (
          <h1 className={styles.title}>{HistoryMessages.activity}</h1>
        )}
        <div className={styles.search}>
          <SearchField
            hint={HistoryMessages.searchHint}
            value={query}
            onChange={setQuery}
            viewKey="history_search"
          />
        </div>
        <div className={styles.history}>
          {status === 'initial' || status === 'loading' ? (
            <LoadingView />
          ) : status === 'error' ? (
            <ErrorView
              title={HistoryMessages.historyErrorTitle}
              message={reason ?? new UnexpectedFailure('').localizedMessage()}
              onRetry={actions.retry}
            />
          ) : (
            <PullToRefresh onRefresh={actions.refresh}>
              <ActivityList
                query={query}
                items={found}
                newTxIds={newTxIds}
                notes={isSearching ? searchTexts.notes : nothingNoted}
                now={now}
                notice={<HistoryNotice reason={reason} />}
                older={isSearching ? 'none' : olderRowsOf(state, failures)}
                onLoadOlder={actions.loadOlder}
                onOpen={actions.open}
                onReceive={actions.receive}
              />
            </PullToRefresh>
          )}
          {isCatchingUp && (
            <WalletSyncingOverlay
              logoAsset={coinLogo(coin)}
              networkName={coin.displayName}
              message={HistoryMessages.historySyncing}
              syncStatus={syncStatus}
            />
          )}
        </div>
      </main>
    </ZareriBackground>
  );
}

function matches(query: string, txId: string, { recipients, notes }: SearchTexts): boolean {
  const recipient = recipients.get(txId) ?? { recipientAddress: '', recipientAlias: '', contactLabel: '' };
  return historyRowMatches(query, { ...recipient, txId, note: notes.get(txId) ?? '' });
}
