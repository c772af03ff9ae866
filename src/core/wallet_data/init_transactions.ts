import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { txCacheDataSourceToken } from '../database/tx_cache_data_source';
import { walletEngineOpsToken } from '../session/session_engine_ops';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { GetTransactions, getTransactionsToken } from './get_transactions';
import { HistoryRepositoryImpl } from './history_repository_impl';

export function initTransactions(): void {
  sl.registerLazySingleton(
    getTransactionsToken,
    () =>
      new GetTransactions(
        new HistoryRepositoryImpl({
          engine: sl.get(walletEngineOpsToken),
          cache: sl.get(txCacheDataSourceToken),
          session: sl.get(walletSessionManagerToken),
          clock: sl.get(deviceToken).clock,
        }),
      ),
  );
}
