/*
 * Registers what private pay needs in the service locator. The send and swap features are set up
 * first, as this one builds on their services. The repository and the intro store are created on
 * first use and then shared, while the bloc comes from a factory, so each screen gets its own with
 * its own session.
 */
import { saveNoteToken } from '#/core/notes/save_note';
import { buildTransferToken } from '#/core/payments/build_transfer';
import { paymentToken } from '#/core/payments/payment';
import { submitTransferToken } from '#/core/payments/submit_transfer';
import { activeProfileToken } from '#/core/profile/active_profile';
import { preferencesToken, profilePreferencesToken } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { historyOfLoadedProfile } from '#/core/swaps/history_of_loaded_profile';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { initSendDependencies } from '#/features/send/injection_container';
import { bridgeSwapsToken } from '#/features/swap/domain/bridge_swaps';
import { initProviderSwapDependencies } from '#/features/swap/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { PrivatePayRepositoryImpl } from './data/private_pay_repository_impl';
import { privatePayRepositoryToken } from './domain/private_pay_repository';
import { PrivatePayBloc, privatePayBlocToken } from './presentation/private_pay_bloc';
import { PrivatePayIntroStore, privatePayIntroStoreToken } from './presentation/private_pay_intro_store';

export function initPrivatePayDependencies(): void {
  // Through registerOnce, because other features can depend on the same setup and it must not run
  // twice.
  sl.registerOnce(initSendDependencies);
  sl.registerOnce(initProviderSwapDependencies);
  // The lookup sits inside the closure, so the bridge is resolved on first use and not while
  // registrations are still going on.
  sl.registerLazySingleton(
    privatePayRepositoryToken,
    () => new PrivatePayRepositoryImpl(sl.get(bridgeSwapsToken)),
  );
  sl.registerLazySingleton(
    privatePayIntroStoreToken,
    () => new PrivatePayIntroStore(sl.get(preferencesToken)),
  );
  // No singleton: a bloc holds the state of one payment and belongs to one wallet, whose id the
  // caller passes in.
  sl.registerFactory(privatePayBlocToken, createPrivatePay);
}

function createPrivatePay(walletId: string): PrivatePayBloc {
  const { clock, connectivity, lifecycle } = sl.get(deviceToken);
  // Ties the screen to the wallet it was opened for. The payment below gets this same session, and
  // the flow checks it after its waits.
  const session = new ScreenSession(walletId, sl.get(walletBaseToken), sl.get(walletSessionManagerToken));
  return new PrivatePayBloc({
    clock,
    connectivity,
    lifecycle,
    payment: sl.get(paymentToken, session),
    repository: sl.get(privatePayRepositoryToken),
    history: historyOfLoadedProfile(sl.get(profilePreferencesToken), sl.get(activeProfileToken)),
    getBalances: sl.get(getBalancesToken),
    buildTransfer: sl.get(buildTransferToken),
    submitTransfer: sl.get(submitTransferToken),
    saveNote: sl.get(saveNoteToken),
  });
}
