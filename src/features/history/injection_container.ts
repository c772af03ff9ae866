/*
 * Registers what the history page needs: first the transactions, notes and contacts it builds on,
 * then a factory for its bloc. The bloc's parts are looked up when the factory runs, so it gets
 * the wallet and the saved transfers of that moment.
 */
import { initNoteServices } from '#/core/notes/init_note_services';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { getTransactionsToken } from '#/core/wallet_data/get_transactions';
import { initTransactions } from '#/core/wallet_data/init_transactions';
import { walletSnapshotCacheToken } from '#/core/wallet_data/wallet_snapshot_cache';
import { initContactsDependencies } from '#/features/contacts/injection_container';
import { sl } from '#/toolkit/locator';
import { HistoryBloc, historyBlocToken } from './presentation/history_bloc';

export function initHistoryDependencies(): void {
  sl.registerOnce(initTransactions);
  sl.registerOnce(initNoteServices);
  sl.registerOnce(initContactsDependencies);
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

/**
 * Gives the bloc rows to begin with from the snapshot cache. Without an open wallet, or with
 * nothing saved for it, the list is empty.
 */
function savedTransfers(): readonly WalletTransfer[] {
  const { walletId } = sl.get(walletSessionManagerToken);
  return (walletId && sl.get(walletSnapshotCacheToken).readTransfers(walletId)) || [];
}
