import { markBackupConfirmedToken } from '#/core/lifecycle/mark_backup_confirmed';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { biometricAuthToken } from '#/core/security/biometric_auth';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { verifyLoadedPin } from '#/features/unlock/domain/verify_loaded_pin';
import { sl } from '#/toolkit/locator';
import { SessionSeedRevealSource } from './data/session_seed_reveal_source';
import { ViewSeedRepositoryImpl } from './data/view_seed_repository_impl';
import { CheckSeedReauthOptions, checkSeedReauthOptionsToken } from './domain/check_seed_reauth_options';
import { FetchSeed, fetchSeedToken } from './domain/fetch_seed';
import { ReauthenticateForSeed, reauthenticateForSeedToken } from './domain/reauthenticate_for_seed';
import { seedRevealSourceToken } from './domain/seed_reveal_source';
import { viewSeedRepositoryToken } from './domain/view_seed_repository';
import { ViewSeedBloc, viewSeedBlocToken } from './presentation/view_seed_bloc';

export function initViewSeedDependencies(): void {
  sl.registerLazySingleton(
    seedRevealSourceToken,
    () => new SessionSeedRevealSource(sl.get(walletSessionManagerToken)),
  );
  sl.registerLazySingleton(
    viewSeedRepositoryToken,
    () =>
      new ViewSeedRepositoryImpl({
        storage: sl.get(secureStorageToken),
        biometricAuth: sl.get(biometricAuthToken),
        source: sl.get(seedRevealSourceToken),
        vault: sl.get(profileVaultToken),
        verifyPin: verifyLoadedPin,
      }),
  );
  sl.registerLazySingleton(
    checkSeedReauthOptionsToken,
    () => new CheckSeedReauthOptions(sl.get(viewSeedRepositoryToken)),
  );
  sl.registerLazySingleton(
    reauthenticateForSeedToken,
    () => new ReauthenticateForSeed(sl.get(viewSeedRepositoryToken)),
  );
  sl.registerLazySingleton(fetchSeedToken, () => new FetchSeed(sl.get(viewSeedRepositoryToken)));
  sl.registerFactory(
    viewSeedBlocToken,
    () =>
      new ViewSeedBloc({
        checkOptions: sl.get(checkSeedReauthOptionsToken),
        reauthenticate: sl.get(reauthenticateForSeedToken),
        fetchSeed: sl.get(fetchSeedToken),
        onPhraseShown: confirmBackup,
      }),
  );
}

/** Who has seen or copied the phrase isn't reminded to back it up. */
async function confirmBackup(): Promise<void> {
  const { walletId } = sl.get(walletSessionManagerToken);
  if (walletId !== null) {
    await sl.get(markBackupConfirmedToken).call(walletId);
  }
}
