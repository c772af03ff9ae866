import { AppDatabase, appDatabaseToken } from './core/database/app_database';
import {
  SentRecipientsDataSource,
  sentRecipientsDataSourceToken,
} from './core/database/sent_recipients_data_source';
import { SharedNotesDataSource, sharedNotesDataSourceToken } from './core/database/shared_notes_data_source';
import { TxCacheDataSource, txCacheDataSourceToken } from './core/database/tx_cache_data_source';
import { HapticsController, hapticsControllerToken } from './core/feedback/haptics_controller';
import { SoundService, soundServiceToken } from './core/feedback/sound_service';
import { ConnectivityMonitor, connectivityMonitorToken } from './core/network/connectivity_monitor';
import { NetworkInfoImpl, networkInfoToken } from './core/network/network_info';
import { ActiveProfile, activeProfileToken } from './core/profile/active_profile';
import { DuressUpgrade } from './core/profile/duress_upgrade';
import { forgetProfilesOfPreviousInstall } from './core/profile/forget_profiles_of_previous_install';
import { ProfileId } from './core/profile/profile_id';
import { ProfileIndexStore, profileIndexStoreToken } from './core/profile/profile_index_store';
import { ProfileManifest } from './core/profile/profile_manifest';
import { ProfilePaths, profilePathsToken } from './core/profile/profile_paths';
import {
  ProfilePreferences,
  preferencesToken,
  profilePreferencesToken,
} from './core/profile/profile_preferences';
import { ProfileSwitcher, profileSwitcherToken } from './core/profile/profile_switcher';
import { profileToLoadAtLaunch } from './core/profile/profile_to_load_at_launch';
import { ProfileUnlock, profileUnlockToken } from './core/profile/profile_unlock';
import { ProfileVault, profileVaultToken } from './core/profile/profile_vault';
import { ActiveWalletStore, activeWalletStoreToken } from './core/registry/active_wallet_store';
import { WalletAddressCacher, walletAddressCacherToken } from './core/registry/wallet_address_cacher';
import { WalletDataPurger } from './core/registry/wallet_data_purger';
import { WalletRegistry, walletRegistryToken } from './core/registry/wallet_registry';
import { BiometricAuth, biometricAuthToken } from './core/security/biometric_auth';
import { BiometricPreference, biometricPreferenceToken } from './core/security/biometric_preference';
import { PinCooldown } from './core/security/pin_cooldown';
import { PinHasher, pinHasherToken } from './core/security/pin_hasher';
import { SecretGenerator, secretGeneratorToken } from './core/security/secret_generator';
import { PendingSendTarget, pendingSendTargetToken } from './core/session/pending_send_target';
import { SessionEngineOps, sessionEngineOpsToken } from './core/session/session_engine_ops';
import { WalletSessionManager, walletSessionManagerToken } from './core/session/wallet_session_manager';
import { SecureStorage, secureStorageToken } from './core/storage/secure_storage';
import { errorType } from './core/utils/error_type';
import { AppLogger } from './core/utils/logger';
import { reconcileRegistryAtStartup } from './core/wallet_files/reconcile_registry_at_startup';
import { AppLockController, appLockControllerToken } from './features/unlock/domain/app_lock_controller';
import { type Device, deviceToken } from './platform/device';
import { sl } from './toolkit/locator';
import { SnackBars, snackBarsToken } from './toolkit/overlays/snack_bars';

/**
 * Makes the services of the app, chooses the profile to load and repairs what an earlier run left. Runs once, before
 * the root view. The order matters: later steps read what earlier ones have set.
 */
export async function init(device: Device): Promise<void> {
  const activeProfile = new ActiveProfile();
  const preferences = new ProfilePreferences(device.preferences, () => activeProfile.id);
  registerCoreServices(device, activeProfile, preferences);

  const indexStore = sl.get(profileIndexStoreToken);
  const vault = sl.get(profileVaultToken);
  const storage = sl.get(secureStorageToken);
  const realRegistry = new WalletRegistry(preferences.view(ProfileId.real));
  await forgetProfilesOfPreviousInstall({
    indexStore,
    realProfileHasWallets: realRegistry.mayHaveWallets,
    storage,
    vault,
  });
  activeProfile.id = await profileToLoadAtLaunch(indexStore);

  const registry = new WalletRegistry(preferences);
  sl.registerSingleton(walletRegistryToken, registry);
  await reconcileLoadedProfile();
  sl.registerSingleton(activeWalletStoreToken, new ActiveWalletStore(preferences, registry));
  const addressCacher = new WalletAddressCacher(sl.get(walletSessionManagerToken), registry);
  addressCacher.start();
  sl.registerSingleton(walletAddressCacherToken, addressCacher);
  sl.registerLazySingleton(
    sharedNotesDataSourceToken,
    () => new SharedNotesDataSource(sl.get(appDatabaseToken)),
  );

  registerProfileSwitcher(activeProfile);
  if (ProfileId.isReal(activeProfile.id)) {
    const purger = new WalletDataPurger(preferences, sl.get(appDatabaseToken));
    const purges = [(walletId: string) => purger.purge(walletId)];
    await new DuressUpgrade({ preferences, storage, vault, files: device.files, purges }).run();
  }
  await ensurePinSlots(storage, vault);
}

function registerCoreServices(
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
  sl.registerLazySingleton(biometricAuthToken, () => new BiometricAuth(device.localAuth));
  sl.registerLazySingleton(
    biometricPreferenceToken,
    () =>
      new BiometricPreference(
        sl.get(biometricAuthToken),
        sl.get(secureStorageToken),
        () => sl.get(profileVaultToken).loadedBiometricKeyId,
      ),
  );
  sl.registerLazySingleton(walletSessionManagerToken, () => new WalletSessionManager());
  sl.registerLazySingleton(
    appLockControllerToken,
    () => new AppLockController(sl.get(walletSessionManagerToken), device.clock),
  );
  sl.registerLazySingleton(
    appDatabaseToken,
    () => new AppDatabase(device.databases, () => sl.get(profilePathsToken).databaseFile()),
  );
  sl.registerLazySingleton(txCacheDataSourceToken, () => new TxCacheDataSource(sl.get(appDatabaseToken)));
  sl.registerLazySingleton(
    sentRecipientsDataSourceToken,
    () => new SentRecipientsDataSource(sl.get(appDatabaseToken)),
  );
  sl.registerLazySingleton(networkInfoToken, () => new NetworkInfoImpl(device.connectivity));
  sl.registerLazySingleton(connectivityMonitorToken, () => new ConnectivityMonitor(device.connectivity));
  sl.registerLazySingleton(pendingSendTargetToken, () => new PendingSendTarget());
  sl.registerLazySingleton(snackBarsToken, () => new SnackBars());
  sl.registerLazySingleton(hapticsControllerToken, () => new HapticsController(preferences, device));
  sl.registerLazySingleton(soundServiceToken, () => new SoundService(device.audio));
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
  sl.registerLazySingleton(
    sessionEngineOpsToken,
    () => new SessionEngineOps(sl.get(walletSessionManagerToken)),
  );
}

function registerProfileSwitcher(activeProfile: ActiveProfile): void {
  sl.registerLazySingleton(
    profileSwitcherToken,
    () =>
      new ProfileSwitcher({
        activeProfile,
        session: sl.get(walletSessionManagerToken),
        boundServices: () => ProfileManifest.resolveBound(sl),
        backupsIdle: async () => {},
        engineIdle: async () => {},
        isEngineLent: () => false,
        clearWebData: async () => {},
        startUpSteps: [reconcileLoadedProfile],
      }),
  );
}

/** What every profile needs when it is loaded. */
async function reconcileLoadedProfile(): Promise<void> {
  const registry = sl.get(walletRegistryToken);
  await reconcileRegistryAtStartup({
    isRealProfile: ProfileId.isReal(sl.get(activeProfileToken).id),
    registry,
    storage: sl.get(secureStorageToken),
    files: sl.get(deviceToken).files,
  });
  if (await registry.dedupeDisplayNames()) {
    AppLogger.i('Registry: renamed wallets that had the same name.');
  }
  if (await registry.backfillUserNamedRecords()) {
    AppLogger.i('Registry: marked names that the user had given.');
  }
  if (await registry.backfillRestorePending()) {
    AppLogger.i('Registry: ended restores that need no scan.');
  }
}

/** The records of the decoy PINs always exist, so that nobody can tell whether there is one. */
async function ensurePinSlots(storage: SecureStorage, vault: ProfileVault): Promise<void> {
  try {
    if (await storage.hasPin('primary')) {
      await vault.ensureDummySlots();
    }
  } catch (error) {
    AppLogger.w(`Security: PIN slots not checked (${errorType(error)}).`);
  }
}
