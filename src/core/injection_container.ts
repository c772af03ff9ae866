import { type Device, deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { BroadcastStream } from '#/toolkit/stream';
import { initAliasServices } from './aliases/init_alias_services';
import { AssetOrderService, assetOrderServiceToken } from './assets/asset_order_service';
import { AssetRegistry, assetRegistryToken } from './assets/asset_registry';
import { AssetVisibilityService, assetVisibilityServiceToken } from './assets/asset_visibility_service';
import { CoinOrderService, coinOrderServiceToken } from './assets/coin_order_service';
import { UserTokenStore, userTokenStoreToken } from './assets/user_token_store';
import { AppDatabase, appDatabaseToken } from './database/app_database';
import {
  SentRecipientsDataSource,
  sentRecipientsDataSourceToken,
} from './database/sent_recipients_data_source';
import { TxCacheDataSource, txCacheDataSourceToken } from './database/tx_cache_data_source';
import { HapticsController, hapticsControllerToken } from './feedback/haptics_controller';
import { SoundService, soundServiceToken } from './feedback/sound_service';
import { ImageCache, imageCacheToken } from './images/image_cache';
import { ConnectivityMonitor, connectivityMonitorToken } from './network/connectivity_monitor';
import { NetworkInfoImpl, networkInfoToken } from './network/network_info';
import { priceServiceToken } from './prices/price_service';
import { ZanoExplorerPriceService } from './prices/zano_explorer_price_service';
import { type ActiveProfile, activeProfileToken } from './profile/active_profile';
import { BiometricPreference, biometricPreferenceToken } from './profile/biometric_preference';
import { ProfileIndexStore, profileIndexStoreToken } from './profile/profile_index_store';
import { ProfilePaths, profilePathsToken } from './profile/profile_paths';
import {
  type ProfilePreferences,
  preferencesToken,
  profilePreferencesToken,
} from './profile/profile_preferences';
import { ProfileVault, profileVaultToken } from './profile/profile_vault';
import { walletRegistryToken } from './registry/wallet_registry';
import { BiometricAuth, biometricAuthToken } from './security/biometric_auth';
import { PinCooldown } from './security/pin_cooldown';
import { PinHasher, pinHasherToken } from './security/pin_hasher';
import { SecretGenerator, secretGeneratorToken } from './security/secret_generator';
import { failedWalletSwitchesToken } from './session/failed_wallet_switch';
import { PendingSendTarget, pendingSendTargetToken } from './session/pending_send_target';
import { profileSwitcherToken } from './session/profile_switcher';
import { ProfileUnlock, profileUnlockToken } from './session/profile_unlock';
import { SessionEngineOps, sessionEngineOpsToken } from './session/session_engine_ops';
import { WalletSessionManager, walletSessionManagerToken } from './session/wallet_session_manager';
import { SecureStorage, secureStorageToken } from './storage/secure_storage';
import { MoneroEngines, moneroEnginesToken } from './wallet/monero/monero_engines';
import { EngineGate, engineGateToken } from './wallet/zano/engine_gate';
import { BackupPromptStore, backupPromptStoreToken } from './wallet_data/backup_prompt_store';
import { SeedBackupCheck, seedBackupCheckToken } from './wallet_data/seed_backup_check';
import { WalletSnapshotCache, walletSnapshotCacheToken } from './wallet_data/wallet_snapshot_cache';

/** The services of `core` that need nothing but each other. */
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
    appDatabaseToken,
    () => new AppDatabase(device.databases, () => sl.get(profilePathsToken).databaseFile()),
  );
  sl.registerLazySingleton(txCacheDataSourceToken, () => new TxCacheDataSource(sl.get(appDatabaseToken)));
  sl.registerLazySingleton(
    sentRecipientsDataSourceToken,
    () => new SentRecipientsDataSource(sl.get(appDatabaseToken)),
  );
  sl.registerLazySingleton(engineGateToken, () => new EngineGate(device));
  sl.registerLazySingleton(moneroEnginesToken, () => new MoneroEngines(device.engines));
  sl.registerLazySingleton(networkInfoToken, () => new NetworkInfoImpl(device.connectivity));
  sl.registerLazySingleton(connectivityMonitorToken, () => new ConnectivityMonitor(device.connectivity));
  sl.registerLazySingleton(pendingSendTargetToken, () => new PendingSendTarget());
  sl.registerLazySingleton(failedWalletSwitchesToken, () => new BroadcastStream());
  sl.registerLazySingleton(imageCacheToken, () => new ImageCache(device));
  sl.registerLazySingleton(snackBarsToken, () => new SnackBars());
  sl.registerLazySingleton(hapticsControllerToken, () => new HapticsController(preferences, device));
  sl.registerLazySingleton(soundServiceToken, () => new SoundService(device.audio));
  sl.registerLazySingleton(assetVisibilityServiceToken, () => new AssetVisibilityService(preferences));
  sl.registerLazySingleton(assetOrderServiceToken, () => new AssetOrderService(preferences));
  sl.registerLazySingleton(coinOrderServiceToken, () => new CoinOrderService(preferences));
  sl.registerLazySingleton(assetRegistryToken, () => new AssetRegistry(preferences));
  sl.registerLazySingleton(userTokenStoreToken, () => new UserTokenStore(preferences));
  sl.registerLazySingleton(
    walletSnapshotCacheToken,
    () => new WalletSnapshotCache(preferences, device.clock),
  );
  sl.registerLazySingleton(backupPromptStoreToken, () => new BackupPromptStore(preferences, device.clock));
  sl.registerLazySingleton(
    seedBackupCheckToken,
    () => new SeedBackupCheck(sl.get(walletRegistryToken), null),
  );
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
  sl.registerLazySingleton(priceServiceToken, () => new ZanoExplorerPriceService(device.http, device.clock));
  sl.registerLazySingleton(
    sessionEngineOpsToken,
    () => new SessionEngineOps(sl.get(walletSessionManagerToken)),
  );
  initAliasServices(device, preferences);
}
