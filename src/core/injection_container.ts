import { StorageMessages } from '#/l10n/storage_messages';
import { type Device, deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { BroadcastStream } from '#/toolkit/stream';
import { AppDatabase, appDatabaseToken } from './database/app_database';
import { HapticsController, hapticsControllerToken } from './feedback/haptics_controller';
import { NetworkInfoImpl, networkInfoToken } from './network/network_info';
import { type ActiveProfile, activeProfileToken } from './profile/active_profile';
import { ProfileIndexStore, profileIndexStoreToken } from './profile/profile_index_store';
import { ProfilePaths, profilePathsToken } from './profile/profile_paths';
import {
  type ProfilePreferences,
  preferencesToken,
  profilePreferencesToken,
} from './profile/profile_preferences';
import { ProfileVault, profileVaultToken } from './profile/profile_vault';
import { BiometricAuth, biometricAuthToken } from './security/biometric_auth';
import { PinCooldown } from './security/pin_cooldown';
import { PinHasher, pinHasherToken } from './security/pin_hasher';
import { SecretGenerator, secretGeneratorToken } from './security/secret_generator';
import { failedWalletSwitchesToken } from './session/failed_wallet_switch';
import { profileSwitcherToken } from './session/profile_switcher';
import { ProfileUnlock, profileUnlockToken } from './session/profile_unlock';
import { WalletSessionManager, walletSessionManagerToken } from './session/wallet_session_manager';
import { RestoredData, restoredDataToken } from './storage/restored_data';
import { SecureStorage, secureStorageToken } from './storage/secure_storage';
import { StorageLosses, storageLossesToken } from './storage/storage_losses';

/** What the start, the lock screen and the opening of a wallet need of `core`; the rest is in `page_services.ts`. */
export function initCoreServices(
  device: Device,
  activeProfile: ActiveProfile,
  preferences: ProfilePreferences,
): void {
  PinCooldown.now = () => device.clock.elapsed();
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(activeProfileToken, activeProfile);
  sl.registerSingleton(profilePreferencesToken, preferences);
  sl.registerSingleton(preferencesToken, preferences);
  sl.registerLazySingleton(profilePathsToken, () => new ProfilePaths(activeProfile, device));
  sl.registerLazySingleton(profileIndexStoreToken, () => new ProfileIndexStore(sl.get(secureStorageToken)));
  sl.registerLazySingleton(secureStorageToken, () => new SecureStorage(device));
  sl.registerSingleton(
    storageLossesToken,
    new StorageLosses(
      (id) => id === activeProfile.id && sl.get(walletSessionManagerToken).unlockedWith === 'pin',
    ),
  );
  sl.registerLazySingleton(restoredDataToken, () => new RestoredData());
  sl.registerLazySingleton(biometricAuthToken, () => new BiometricAuth(device.localAuth));
  sl.registerLazySingleton(walletSessionManagerToken, () => new WalletSessionManager());
  sl.registerLazySingleton(
    appDatabaseToken,
    () =>
      new AppDatabase(
        device.databases,
        () => sl.get(profilePathsToken).databaseFile(),
        (loss) => sl.get(storageLossesToken).report(StorageMessages.databaseLost[loss], activeProfile.id),
        () => preferences.view(activeProfile.id),
      ),
  );
  sl.registerLazySingleton(networkInfoToken, () => new NetworkInfoImpl(device.connectivity));
  sl.registerLazySingleton(failedWalletSwitchesToken, () => new BroadcastStream());
  sl.registerLazySingleton(snackBarsToken, () => new SnackBars());
  sl.registerLazySingleton(hapticsControllerToken, () => new HapticsController(preferences, device));
  sl.registerLazySingleton(pinHasherToken, () => new PinHasher());
  sl.registerLazySingleton(secretGeneratorToken, () => new SecretGenerator());
  sl.registerLazySingleton(
    profileVaultToken,
    () =>
      new ProfileVault({
        storage: sl.get(secureStorageToken),
        hasher: sl.get(pinHasherToken),
        indexStore: sl.get(profileIndexStoreToken),
        activeProfile,
      }),
  );
  sl.registerLazySingleton(
    profileUnlockToken,
    () =>
      new ProfileUnlock({
        vault: sl.get(profileVaultToken),
        indexStore: sl.get(profileIndexStoreToken),
        activeProfile,
        storage: sl.get(secureStorageToken),
        switcher: sl.get(profileSwitcherToken),
      }),
  );
}
