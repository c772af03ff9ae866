/*
 * Registers what the transaction detail screen is built from. Notes and contacts come first, by
 * their own initialisers; the cached lookup is one shared chain of singletons, while the bloc and
 * the receipt shield are made by factories.
 */
import { txCacheDataSourceToken } from '#/core/database/tx_cache_data_source';
import { deleteNoteToken } from '#/core/notes/delete_note';
import { getNoteToken } from '#/core/notes/get_note';
import { initNoteServices } from '#/core/notes/init_note_services';
import { saveNoteToken } from '#/core/notes/save_note';
import { paymentToken } from '#/core/payments/payment';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { initContactsDependencies } from '#/features/contacts/injection_container';
import { sl } from '#/toolkit/locator';
import { CachedTransferRepositoryImpl } from './data/cached_transfer_repository_impl';
import { cachedTransferRepositoryToken } from './domain/cached_transfer_repository';
import { GetCachedTransfer, getCachedTransferToken } from './domain/get_cached_transfer';
import { ReceiptShield, receiptShieldToken } from './presentation/receipt_shield';
import { TransactionDetailBloc, transactionDetailBlocToken } from './presentation/transaction_detail_bloc';

export function initTransactionDetailDependencies(): void {
  // `registerOnce` gets the initialiser itself, not its result, so other features can name the
  // same one without registering its services twice.
  sl.registerOnce(initNoteServices);
  sl.registerOnce(initContactsDependencies);
  sl.registerLazySingleton(
    cachedTransferRepositoryToken,
    () => new CachedTransferRepositoryImpl(sl.get(txCacheDataSourceToken), sl.get(walletSessionManagerToken)),
  );
  sl.registerLazySingleton(
    getCachedTransferToken,
    () => new GetCachedTransfer(sl.get(cachedTransferRepositoryToken)),
  );
  // Each bloc belongs to the one transaction that is passed in when it is asked for.
  sl.registerFactory(
    transactionDetailBlocToken,
    (transaction) =>
      new TransactionDetailBloc(transaction, {
        getNote: sl.get(getNoteToken),
        saveNote: sl.get(saveNoteToken),
        deleteNote: sl.get(deleteNoteToken),
        getCachedTransfer: sl.get(getCachedTransferToken),
        sharedNotes: sl.get(sharedNotesSyncServiceToken),
      }),
  );
  // Without an open wallet `&&` stops early, and `paymentToken` is not resolved at all. The wallet
  // is looked at when the shield is made, not later.
  sl.registerFactory(
    receiptShieldToken,
    () => new ReceiptShield(sl.get(walletSessionManagerToken).wallet && sl.get(paymentToken)),
  );
}
