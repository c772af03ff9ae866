/*
 * Tells the locator how to build what the seed view needs. The three use cases share one
 * repository, which reads from one reveal source, which in turn reads the open session. Every
 * factory looks up its dependencies when it runs, so the order of the registrations here doesn't
 * matter.
 */
import { sl } from '#/toolkit/locator';
import { activeProfileToken } from '../profile/active_profile';
import { profileVaultToken } from '../profile/profile_vault';
import { walletRegistryToken } from '../registry/wallet_registry';
import { biometricAuthToken } from '../security/biometric_auth';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { secureStorageToken } from '../storage/secure_storage';
import { CheckSeedReauthOptions, checkSeedReauthOptionsToken } from './check_seed_reauth_options';
import { FetchSeed, fetchSeedToken } from './fetch_seed';
import { ReauthenticateForSeed, reauthenticateForSeedToken } from './reauthenticate_for_seed';
import { seedRevealSourceToken } from './seed_reveal_source';
import { SessionSeedRevealSource } from './session_seed_reveal_source';
import { verifyLoadedPin } from './verify_loaded_pin';
import { viewSeedRepositoryToken } from './view_seed_repository';
import { ViewSeedRepositoryImpl } from './view_seed_repository_impl';

export function initSeedAccess(): void {
  // The inner function asks for the active profile at each reveal, not when the source is built,
  // so a later change of profile still counts. Outside a decoy profile it gives null, and the
  // restore height is then shown as the wallet reports it.
  sl.registerLazySingleton(
    seedRevealSourceToken,
    () =>
      new SessionSeedRevealSource(sl.get(walletSessionManagerToken), (walletId) =>
        sl.get(activeProfileToken).isDecoy ? sl.get(walletRegistryToken).byId(walletId ?? '') : null,
      ),
  );
  // The PIN check is passed in as a plain function, which lets tests replace it without a vault
  // that holds PINs. The vault itself serves only to name the biometric setting of the loaded
  // profile.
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
}
