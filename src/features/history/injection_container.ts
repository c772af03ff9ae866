import { txCacheDataSourceToken } from '#/core/database/tx_cache_data_source';
import { initNoteServices } from '#/core/notes/init_note_services';
import { walletEngineOpsToken } from '#/core/session/session_engine_ops';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { walletSnapshotCacheToken } from '#/core/wallet_data/wallet_snapshot_cache';
import { initContactsDependencies } from '#/features/contacts/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { HistoryRepositoryImpl } from './data/history_repository_impl';
import { GetTransactions, getTransactionsToken } from './domain/get_transactions';
import { historyRepositoryToken } from './domain/history_repository';
import { HistoryBloc, historyBlocToken } from './presentation/history_bloc';

export function initHistoryDependencies(): void {
  sl.registerOnce(initNoteServices);
  sl.registerOnce(initContactsDependencies);
  sl.registerLazySingleton(
    historyRepositoryToken,
    () =>
      new HistoryRepositoryImpl({
        engine: sl.get(walletEngineOpsToken),
        cache: sl.get(txCacheDataSourceToken),
        session: sl.get(walletSessionManagerToken),
        clock: sl.get(deviceToken).clock,
      }),
  );
  sl.registerLazySingleton(getTransactionsToken, () => new GetTransactions(sl.get(historyRepositoryToken)));
  sl.registerFactory(
    historyBlocToken,
    () =>
      new HistoryBloc({
        getTransactions: sl.get(getTransactionsToken),
        wallet: sl.get(walletBaseToken),
        savedTransfers: savedTransfers(),
      }),
  );
}

function savedTransfers(): readonly WalletTransfer[] {
  const { walletId } = sl.get(walletSessionManagerToken);
  return (walletId && sl.get(walletSnapshotCacheToken).readTransfers(walletId)) || [];
}
