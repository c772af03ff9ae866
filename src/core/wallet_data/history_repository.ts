import type { Result } from '../error/result';
import type { PageRequest, TransfersPage } from '../wallet/wallet_capabilities';

export interface HistoryRepository {
  /** Of the open wallet. Fails when another one has taken its place by the time of the answer. */
  getTransactions(page: PageRequest): Promise<Result<TransfersPage>>;
}
