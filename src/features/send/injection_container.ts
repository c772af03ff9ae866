import { aliasServiceToken } from '#/core/aliases/alias_service';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { sentRecipientsDataSourceToken } from '#/core/database/sent_recipients_data_source';
import { initNoteServices } from '#/core/notes/init_note_services';
import { saveNoteToken } from '#/core/notes/save_note';
import { buildTransferToken } from '#/core/payments/build_transfer';
import { initTransfers } from '#/core/payments/init_transfers';
import { paymentToken } from '#/core/payments/payment';
import { sendRepositoryToken } from '#/core/payments/send_repository';
import { submitTransferToken } from '#/core/payments/submit_transfer';
import { priceServiceToken } from '#/core/prices/price_service';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { getTransactionsToken } from '#/core/wallet_data/get_transactions';
import { initTransactions } from '#/core/wallet_data/init_transactions';
import { initContactsDependencies } from '#/features/contacts/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { PaymentRecords } from './domain/payment_records';
import { ValidateAddress, validateAddressToken } from './domain/validate_address';
import { SendBloc, sendBlocToken } from './presentation/send_bloc';

export function initSendDependencies(): void {
  sl.registerOnce(initTransactions);
  sl.registerOnce(initTransfers);
  sl.registerOnce(initNoteServices);
  sl.registerOnce(initContactsDependencies);
  sl.registerLazySingleton(validateAddressToken, () => new ValidateAddress(sl.get(sendRepositoryToken)));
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
