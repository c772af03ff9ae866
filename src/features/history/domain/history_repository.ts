import type { Result } from '#/core/error/result';
import type { PageRequest, TransfersPage } from '#/core/wallet/wallet_capabilities';
import { token } from '#/toolkit/locator';

export interface HistoryRepository {
  /** Of the open wallet. Fails when another one has taken its place by the time of the answer. */
  getTransactions(page: PageRequest): Promise<Result<TransfersPage>>;
}

export const historyRepositoryToken = token<HistoryRepository>('HistoryRepository');
