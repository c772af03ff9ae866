import { aliasServiceToken } from '#/core/aliases/alias_service';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { sentRecipientsDataSourceToken } from '#/core/database/sent_recipients_data_source';
import { saveNoteToken } from '#/core/notes/save_note';
import { paymentToken } from '#/core/payments/payment';
import { priceServiceToken } from '#/core/prices/price_service';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { walletEngineOpsToken } from '#/core/session/session_engine_ops';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { getTransactionsToken } from '#/features/history/domain/get_transactions';
import { initHistoryDependencies } from '#/features/history/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { SendRepositoryImpl } from './data/send_repository_impl';
import { BuildTransfer, buildTransferToken } from './domain/build_transfer';
import { PaymentRecords } from './domain/payment_records';
import { sendRepositoryToken } from './domain/send_repository';
import { SubmitTransfer, submitTransferToken } from './domain/submit_transfer';
import { ValidateAddress, validateAddressToken } from './domain/validate_address';
import { SendBloc, sendBlocToken } from './presentation/send_bloc';

export function initSendDependencies(): void {
  sl.registerOnce(initHistoryDependencies);
  sl.registerLazySingleton(sendRepositoryToken, () => new SendRepositoryImpl(sl.get(walletEngineOpsToken)));
  sl.registerLazySingleton(validateAddressToken, () => new ValidateAddress(sl.get(sendRepositoryToken)));
  sl.registerLazySingleton(buildTransferToken, () => new BuildTransfer());
  sl.registerLazySingleton(submitTransferToken, () => new SubmitTransfer(sl.get(sendRepositoryToken)));
  sl.registerFactory(sendBlocToken, createSend);
}

function createSend(walletId: string): SendBloc {
  const session = new ScreenSession(walletId, sl.get(walletBaseToken), sl.get(walletSessionManagerToken));
  return new SendBloc({
    session,
    payment: sl.get(paymentToken, session),
    repository: sl.get(sendRepositoryToken),
    validateAddress: sl.get(validateAddressToken),
    buildTransfer: sl.get(buildTransferToken),
    submitTransfer: sl.get(submitTransferToken),
    aliases: sl.get(aliasServiceToken),
    getBalances: sl.get(getBalancesToken),
    getTransactions: sl.get(getTransactionsToken),
    visibility: sl.get(assetVisibilityServiceToken),
    prices: sl.get(priceServiceToken),
    sharedNotes: sl.get(sharedNotesSyncServiceToken),
    records: new PaymentRecords(walletId, {
      saveNote: sl.get(saveNoteToken),
      recipients: sl.get(sentRecipientsDataSourceToken),
    }),
    preferences: sl.get(preferencesToken),
    clock: sl.get(deviceToken).clock,
  });
}
