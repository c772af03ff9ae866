/*
 * Registers the unlock feature with the locator, from the repository up to the bloc. The
 * registrations hold callbacks, so what they need is looked up when something is first asked for,
 * not while this function runs. The repository and the use cases are shared, whereas the bloc
 * comes from a factory.
 */
import { engineLeaseToken } from '#/core/lifecycle/lend/engine_lease';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { biometricAuthToken } from '#/core/security/biometric_auth';
import { profileUnlockToken } from '#/core/session/profile_unlock';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { walletFactoryToken } from '#/core/wallet/lifecycle_wallet';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { UnlockOpener } from './data/unlock_opener';
import { UnlockRepositoryImpl } from './data/unlock_repository_impl';
import { CheckBiometricUnlock, checkBiometricUnlockToken } from './domain/check_biometric_unlock';
import { GetBiometricKind, getBiometricKindToken } from './domain/get_biometric_kind';
import { unlockRepositoryToken } from './domain/unlock_repository';
import { UnlockWallet, unlockWalletToken } from './domain/unlock_wallet';
import { UnlockBloc, unlockBlocToken } from './presentation/unlock_bloc';

export function initUnlockDependencies(): void {
  sl.registerLazySingleton(unlockRepositoryToken, () => {
    // The repository and its opener get the same session, because the lock token that one takes
    // from it is handed to the other.
    const session = sl.get(walletSessionManagerToken);
    const storage = sl.get(secureStorageToken);
    const losses = sl.get(storageLossesToken);
    return new UnlockRepositoryImpl({
      losses,
      storage,
      session,
      // Asked anew at each call, so a lease registered later is still noticed. The check comes
      // first because the lease may not be registered; the answer is then false.
      isEngineLent: () => sl.isRegistered(engineLeaseToken) && sl.get(engineLeaseToken).isEngineLent,
      biometricAuth: sl.get(biometricAuthToken),
      registry: sl.get(walletRegistryToken),
      activeWallet: sl.get(activeWalletStoreToken),
      profileUnlock: sl.get(profileUnlockToken),
      opener: new UnlockOpener({
        storage,
        session,
        files: sl.get(deviceToken).files,
        nodes: sl.get(nodeSelectionServiceToken),
        walletFactory: sl.get(walletFactoryToken),
      }),
    });
  });
  sl.registerLazySingleton(unlockWalletToken, () => new UnlockWallet(sl.get(unlockRepositoryToken)));
  // The use cases keep no state of their own beyond the repository, so one instance can serve
  // every bloc.
  sl.registerLazySingleton(
    checkBiometricUnlockToken,
    () => new CheckBiometricUnlock(sl.get(unlockRepositoryToken)),
  );
  sl.registerLazySingleton(getBiometricKindToken, () => new GetBiometricKind(sl.get(unlockRepositoryToken)));
  // A factory, so that each request gets a new bloc and no screen starts with the state of an
  // earlier one. The use cases inside are still the shared ones.
  sl.registerFactory(
    unlockBlocToken,
    () =>
      new UnlockBloc({
        unlockWallet: sl.get(unlockWalletToken),
        checkBiometricUnlock: sl.get(checkBiometricUnlockToken),
        getBiometricKind: sl.get(getBiometricKindToken),
      }),
  );
}
