import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { TransfersPage } from '../wallet/wallet_capabilities';
import type { GetTransactionsParams } from './get_transactions_params';
import type { HistoryRepository } from './history_repository';

export const historyPageSize = 10;

/**
 * One page of the open wallet's transfers, newest first:
 *
 *     const page = await getTransactions.call(new GetTransactionsParams({ offset: 0 }));
 */
export class GetTransactions {
  readonly #repository: HistoryRepository;

  constructor(repository: HistoryRepository) {
    this.#repository = repository;
  }

  call({ offset }: GetTransactionsParams): Promise<Result<TransfersPage>> {
    return this.#repository.getTransactions({ limit: historyPageSize, offset });
  }
}

export const getTransactionsToken = token<GetTransactions>('GetTransactions');
