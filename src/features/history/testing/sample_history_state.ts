/*
 * Wraps the sample transfers of a coin in a loaded history state without failures or further
 * pages, in which the first transfer, the unconfirmed one, counts as new.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { HistoryState } from '../presentation/history_state';
import { sampleTransfers } from './sample_activity';

/** The activity screen of a wallet that is synced. */
export function sampleHistoryState(coin: CoinType, now: Date): HistoryState {
  // Timestamps are counted back from the given time, so the same `now` gives the same ones.
  const transfers = sampleTransfers(coin, now.getTime());
  return new HistoryState({
    status: 'loaded',
    transfers,
    nextOffset: 10,
    hasReachedEnd: true,
    newTxIds: new Set(transfers.slice(0, 1).map(({ txId }) => txId)),
    failure: null,
    syncStatus: SyncedSyncStatus.instance,
    hasSyncedOnce: true,
  });
}
