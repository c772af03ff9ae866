/*
 * Registers the services behind the duress mode and connects them with the core. What lasts is
 * fetched at once, so the core must be registered before this runs; the registry, the active
 * wallet and the database are looked up only when asked for. `DecoyChanges` and the duress service
 * are built at first use and share one `ProfileStores` and the same core objects, so both work on
 * the same profiles.
 */
import { backupSchedulerToken } from '#/core/backup/sync/backup_scheduler_token';
import { hasCloudToken } from '#/core/backup/transport/has_cloud_token';
import { appDatabaseToken } from '#/core/database/app_database';
import { engineLeaseToken } from '#/core/lifecycle/lend/engine_lease';
import { newUnseenWallets } from '#/core/lifecycle/unseen/new_unseen_wallets';
import { activeProfileToken } from '#/core/profile/active_profile';
import { profileIndexStoreToken } from '#/core/profile/profile_index_store';
import { profilePathsToken } from '#/core/profile/profile_paths';
import { profilePreferencesToken } from '#/core/profile/profile_preferences';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { secretGeneratorToken } from '#/core/security/secret_generator';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { deviceToken } from '#/platform/device';
import { late } from '#/toolkit/late';
import { sl } from '#/toolkit/locator';
import { DecoyChanges } from './data/decoy_changes';
import { decoyChangesToken } from './data/decoy_changes_token';
import { DecoyFactory } from './data/decoy_factory';
import { DuressServiceImpl } from './data/duress_service_impl';
import { ProfileStores } from './data/profile_stores';
import { decoyBackupGatewayToken } from './domain/decoy_backup_gateway';
import { duressServiceToken } from './domain/duress_service';
import { logDuressFailure } from './domain/log_duress_failure';
import { lateDecoyBackupGateway } from './late_decoy_backup_gateway';

/** The duress mode without its pages. */
export function initDuressService(): void {
  const device = sl.get(deviceToken);
  // Spread into both services below, so they use the same vault, index and storage.
  const core = {
    activeProfile: sl.get(activeProfileToken),
    indexStore: sl.get(profileIndexStoreToken),
    storage: sl.get(secureStorageToken),
    vault: sl.get(profileVaultToken),
  };
  const preferences = sl.get(profilePreferencesToken);
  const paths = sl.get(profilePathsToken);
  const stores = new ProfileStores({
    activeProfile: core.activeProfile,
    indexStore: core.indexStore,
    preferences,
    paths,
    databases: device.databases,
    loaded: {
      // Functions instead of values: registering the duress mode doesn't build the registry or
      // open the database, and each use gets what the locator holds at that time.
      registry: () => sl.get(walletRegistryToken),
      activeWallet: () => sl.get(activeWalletStoreToken),
      database: () => sl.get(appDatabaseToken),
    },
  });
  // Has a token of its own, so ending a broken change or deleting all decoys works without
  // building the whole duress service.
  sl.registerLazySingleton(
    decoyChangesToken,
    () => new DecoyChanges({ ...core, files: device.files, paths, preferences, stores }),
  );
  sl.registerLazySingleton(
    duressServiceToken,
    () =>
      new DuressServiceImpl({
        ...core,
        stores,
        changes: sl.get(decoyChangesToken),
        clock: device.clock,
        session: sl.get(walletSessionManagerToken),
        secrets: sl.get(secretGeneratorToken),
        factory: new DecoyFactory({
          lease: sl.get(engineLeaseToken),
          wallets: newUnseenWallets(logDuressFailure),
          files: device.files,
          storage: core.storage,
          clock: device.clock,
        }),
        // Without a scheduler the optional call does nothing, so decoys can be added on a phone
        // that has no backup running.
        onDecoysAdded: async () => sl.peek(backupSchedulerToken)?.onLocalChange('decoys'),
        onDecoysRemoved: late(() => import('#/core/backup/decoys/forget_decoys')),
      }),
  );
  // Left unregistered where there is no cloud. The manage page asks `isRegistered` first and then
  // works with null, so a plain `sl.get` of this token needs the same check.
  if (sl.get(hasCloudToken)) {
    sl.registerSingleton(decoyBackupGatewayToken, lateDecoyBackupGateway);
  }
}
