import type { Failure } from '#/core/error/failures';
import type { SyncStatus } from '#/core/wallet/sync_status';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { Value } from '#/toolkit/value';

/**
 * - initial, loading: there are no rows to show yet
 * - refreshing: reads the newest page while rows show
 * - loadingMore: reads an older page
 * - error: the first read failed, and there are no rows
 */
export type HistoryStatus = 'initial' | 'loading' | 'loaded' | 'refreshing' | 'loadingMore' | 'error';

export class HistoryState extends Value<{
  readonly status: HistoryStatus;
  /** What is loaded, newest first, each leg once. */
  readonly transfers: readonly WalletTransfer[];
  readonly nextOffset: number;
  readonly hasReachedEnd: boolean;
  /** The incoming transactions that the last refresh brought. */
  readonly newTxIds: ReadonlySet<string>;
  /** Of the last read. */
  readonly failure: Failure | null;
  readonly syncStatus: SyncStatus;
  /** The wallet has caught up with its chain since it was opened. */
  readonly hasSyncedOnce: boolean;
}> {}
