/*
 * Wires the services at start and leaves one profile loaded and repaired. init first puts the
 * wallets of the real profile in order, since they decide whether the decoys may stay. It then
 * sets the id of the active profile, on which the preferences and the registry rest, and only
 * after that repairs what this profile has stored. ProfileSwitcher gets the same repair as a step
 * for later changes of profile. The services meet in the shared locator: those fetched at once
 * must be registered before, lazy ones may refer to what comes later.
 */
import { Env } from './config/env';
import { StoreRegion } from './config/store_region';
import { hideOldAliasNames } from './core/aliases/hide_alias_names';
import { backupsIdle } from './core/backup/backups_idle';
import { hasCloudStore } from './core/backup/transport/has_cloud_store';
import { hasCloudToken } from './core/backup/transport/has_cloud_token';
import { CoinType } from './core/coins/coin_type';
import { appDatabaseToken } from './core/database/app_database';
import { initCoreServices } from './core/injection_container';
import { buildFfiWallet } from './core/lifecycle/builders/build_ffi_wallet';
import { engineLeaseToken } from './core/lifecycle/lend/engine_lease';
import { endBrokenDeletions } from './core/lifecycle/remove/broken_deletions';
import { networkInfoToken } from './core/network/network_info';
import { NodeLatencyProbe, nodeLatencyProbeToken } from './core/nodes/node_latency_probe';
import { nodeReconnectorToken } from './core/nodes/node_reconnector';
import { NodeSelectionService, nodeSelectionServiceToken } from './core/nodes/node_selection_service';
import type { ZcashServerProbe } from './core/nodes/probes/zcash_probe_strategy';
import { ActiveProfile, activeProfileToken } from './core/profile/active_profile';
import { clearProfileWebData, clearWebDataToken, type WebData } from './core/profile/clear_profile_web_data';
import { decoyProfilesToken } from './core/profile/decoy_profiles';
import { forgetProfilesOfPreviousInstall } from './core/profile/forget_profiles_of_previous_install';
import { keepWhatOldDecoysShared } from './core/profile/inherit_preferences';
import { innermostProfile } from './core/profile/innermost_profile';
import { ProfileId } from './core/profile/profile_id';
import { profileIndexStoreToken } from './core/profile/profile_index_store';
import {
  ProfilePreferences,
  preferencesToken,
  profilePreferencesToken,
} from './core/profile/profile_preferences';
import { profileToLoadAtLaunch } from './core/profile/profile_to_load_at_launch';
import { type ProfileVault, profileVaultToken } from './core/profile/profile_vault';
import { tryProfileStep } from './core/profile/try_profile_step';
import { ProfileManifest } from './core/profile_bound/profile_manifest';
import { ActiveWalletStore, activeWalletStoreToken } from './core/registry/active_wallet_store';
import { WalletAddressCacher, walletAddressCacherToken } from './core/registry/wallet_address_cacher';
import { WalletDataPurger } from './core/registry/wallet_data_purger';
import { WalletRegistry, walletRegistryToken } from './core/registry/wallet_registry';
import { EngineNodeReconnector } from './core/session/engine_node_reconnector';
import { ProfileSwitcher, profileSwitcherToken } from './core/session/profile_switcher';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { noteLostStore } from './core/storage/note_lost_store';
import { type SecureStorage, secureStorageToken } from './core/storage/secure_storage';
import { storageLossesToken } from './core/storage/storage_losses';
import { errorType } from './core/utils/error_type';
import { AppLogger } from './core/utils/logger';
import { offlineWalletFactoryToken, walletFactoryToken } from './core/wallet/lifecycle_wallet';
import { engineGateToken } from './core/wallet/zano/engine_gate_token';
import { dateDecoys } from './core/wallet_data/date_decoys';
import { dropPreRollbackSnapshots } from './core/wallet_data/drop_pre_rollback_snapshots';
import { duressUpgradeKey } from './core/wallet_files/duress_upgrade_key';
import { forgetWalletsOfPreviousInstall } from './core/wallet_files/forget_wallets_of_previous_install';
import { reconcileRegistryAtStartup } from './core/wallet_files/reconcile_registry_at_startup';
import { areWalletsLeft } from './core/wallet_files/wallet_traces';
import { walletsOfDecoys } from './core/wallet_files/wallets_of_decoys';
import { endBrokenDecoyChanges, lateDecoyProfiles } from './features/duress/late_decoy_profiles';
import { initShellServices } from './features/shell/injection_container';
import { AppLockController, appLockControllerToken } from './features/unlock/domain/app_lock_controller';
import { initUnlockDependencies } from './features/unlock/injection_container';
import { StorageMessages } from './l10n/storage_messages';
import { type Device, deviceToken } from './platform/device';
import type { Preferences } from './platform/preferences/preferences';
import { late } from './toolkit/late';
import { sl } from './toolkit/locator';

/**
 * Like the next one, this is called only in the function that init returns, never on the way to
 * the first screen.
 */
const removeOldDecoy = late(() => import('./remove_old_decoy'));
const startCloudBackup = late(() => import('./start_cloud_backup'));

/**
 * Makes the services of the app, chooses the profile to load and repairs what an earlier run left. Runs once, before
 * the root view. The order matters: later steps read what earlier ones have set.
 *
 * Nothing here may wait for code that is loaded late. What needs some is in the answer, for after the first screen.
 */
export async function init(device: Device): Promise<() => Promise<void>> {
  // Looked at before anything is stored.
  const isListLost = device.preferences.getKeys().size === 0;
  const activeProfile = new ActiveProfile();
  // The id is handed over as a function because it is set further down and changes with each
  // switch. This one object then follows the active profile.
  const preferences = new ProfilePreferences(device.preferences, () => activeProfile.id);
  initCoreServices(device, activeProfile, preferences);
  initShellServices();
  // Asked once. Other services read the answer from the locator, and the function returned at the
  // end uses it to decide about the backup.
  const hasCloud = await hasCloudStore(device.channels);
  sl.registerSingleton(hasCloudToken, hasCloud);
  sl.registerLazySingleton(
    appLockControllerToken,
    () => new AppLockController(sl.get(walletSessionManagerToken), device.clock),
  );

  const indexStore = sl.get(profileIndexStoreToken);
  const vault = sl.get(profileVaultToken);
  const storage = sl.get(secureStorageToken);
  // Bound to the real profile, whichever one is loaded later. The steps up to the choice of the
  // profile must work on its data and not on that of a decoy.
  const realPreferences = preferences.view(ProfileId.real);
  const realRegistry = new WalletRegistry(realPreferences);
  await forgetWalletsOfPreviousInstall(storage, device);
  // Whether wallets are left decides about the decoys, whichever profile is loaded.
  const { files } = device;
  // Has to come before the question whether the real profile has wallets. One that was only half
  // deleted could otherwise count as a wallet and keep the decoys.
  await endBrokenDeletions({ preferences: realPreferences, registry: realRegistry, files, storage });
  sl.registerSingleton(decoyProfilesToken, lateDecoyProfiles);
  // If this is true, the real profile is loaded without asking the index, and the returned
  // function erases the decoys once the first screen is there.
  const areDecoysLeft = await forgetProfilesOfPreviousInstall({
    indexStore,
    realProfileHasWallets:
      realRegistry.mayHaveWallets ||
      (await areWalletsLeft(storage, device.files, walletsOfDecoys(device.preferences))),
    storage,
    vault,
  });
  // From here on the shared preferences speak of this profile. The registry below is made on them,
  // so the id must be set first.
  activeProfile.id = areDecoysLeft ? ProfileId.real : await profileToLoadAtLaunch(indexStore);

  // Unlike realRegistry, this one belongs to the loaded profile, and it is the one that the rest
  // of the app gets.
  const registry = new WalletRegistry(preferences);
  // Names follow aliases only while the loaded profile is the innermost one. It is a function
  // because both the index and the active profile can change while the app runs.
  registry.namesFollowAliases = async () =>
    (await innermostProfile(indexStore, preferences)) === activeProfile.id;
  sl.registerSingleton(walletRegistryToken, registry);
  // A device on which the app never ran has no keys either, so this is true at a first start as
  // well. The calls that get the flag have to tell the two apart.
  if (isListLost) {
    // Before anything else is stored: afterwards nobody could tell.
    await noteLostStore(realPreferences, 'preferences');
  }
  // The repair takes the registry from the locator, so it can't run before the registration above.
  // What is made below then finds the repaired list.
  await reconcileLoadedProfile(isListLost);
  sl.registerSingleton(activeWalletStoreToken, new ActiveWalletStore(preferences, registry));
  const addressCacher = new WalletAddressCacher(sl.get(walletSessionManagerToken), registry);
  addressCacher.start();
  sl.registerSingleton(walletAddressCacherToken, addressCacher);

  initNodeServices(device, preferences);
  sl.registerSingleton(walletFactoryToken, buildFfiWallet);
  // The same builder as for the ordinary factory, only with the offline option set.
  sl.registerSingleton(offlineWalletFactoryToken, (location) => buildFfiWallet(location, { offline: true }));
  initUnlockDependencies();
  // Not awaited, as measuring nodes takes the network and the first screen must not wait for it.
  void sl.get(nodeSelectionServiceToken).autoPickFastest();

  registerProfileSwitcher(activeProfile);
  await ensurePinSlots(storage, vault);
  return async () => {
    // One or the other: either all decoys are erased, or changes to them that broke off are
    // brought to an end. Both are done before the steps below.
    await (areDecoysLeft ? eraseDecoysLeft() : endBrokenDecoyChanges());
    // The id is read when this runs, not when init ran, since the person may have switched the
    // profile in between. In a decoy the step is left out and stays due for a later start in the
    // real profile.
    if (ProfileId.isReal(activeProfile.id) && !preferences.getBool(duressUpgradeKey)) {
      await tryProfileStep('the old decoy could not be removed', removeOldDecoy);
    }
    if (hasCloud) {
      await tryProfileStep('the cloud backup could not start', startCloudBackup);
    }
  };
}

const eraseDecoysLeft = () => tryProfileStep('decoys could not be erased', lateDecoyProfiles.deleteAll);

/**
 * All three are lazy. The selection service fetches the other two when it is made, so their order
 * here does not matter.
 */
function initNodeServices(device: Device, preferences: Preferences): void {
  sl.registerLazySingleton(
    nodeReconnectorToken,
    () => new EngineNodeReconnector(sl.get(walletSessionManagerToken)),
  );
  sl.registerLazySingleton(
    nodeLatencyProbeToken,
    () =>
      new NodeLatencyProbe(async () => {
        // Imported inside the callback, so that making the probe does not load the strategies yet.
        const { probeStrategies } = await import('./core/nodes/probes/probe_strategies');
        return probeStrategies(device, { heliusKey: Env.heliusApiKey, zcashServerProbe });
      }),
  );
  sl.registerLazySingleton(
    nodeSelectionServiceToken,
    () =>
      new NodeSelectionService({
        preferences,
        reconnector: sl.get(nodeReconnectorToken),
        probe: sl.get(nodeLatencyProbeToken),
        networkInfo: sl.get(networkInfoToken),
      }),
  );
}

/**
 * Only the Zcash engine can ask such a server. It is not started for people without a Zcash wallet: their coin keeps its
 * default node.
 */
const zcashServerProbe: ZcashServerProbe = async (url, options) => {
  // Asked before the import, so that without such a wallet not even the code of the engine is
  // loaded. The caller gets a rejected promise. The registry is that of the loaded profile: a
  // Zcash wallet in another one does not count.
  if (sl.get(walletRegistryToken).forCoin(CoinType.zcash).length === 0) {
    throw new Error('There is no Zcash wallet');
  }
  const { probeZcashServer } = await import('./core/lifecycle/builders/build_zcash_wallet');
  return probeZcashServer(url, options);
};

/**
 * Goes to clearProfileWebData from two places: from the function that ProfileSwitcher gets, and
 * from endDeletions when the last wallet is gone.
 */
const webData: WebData = {
  // The device is looked up at the time of the call. This object is made when the module loads,
  // and by then nothing has been registered.
  clearSites: () => sl.get(deviceToken).webViews.clear(),
  clearImages: late(() => import('./core/images/clear_images')),
  clearCopied: async () => {
    // Who comes back from a decoy may have copied its address to pay it.
    if (sl.get(activeProfileToken).isDecoy) {
      await sl.get(deviceToken).clipboard.takeBack();
    }
  },
};

function registerProfileSwitcher(activeProfile: ActiveProfile): void {
  sl.registerSingleton(clearWebDataToken, () => clearProfileWebData(webData));
  sl.registerLazySingleton(
    profileSwitcherToken,
    () =>
      new ProfileSwitcher({
        activeProfile,
        session: sl.get(walletSessionManagerToken),
        // The index is read again at each call, so that profiles made or erased since the start
        // are taken into account.
        exists: async (id) => (await sl.get(profileIndexStoreToken).read()).exists(id),
        // The others look at the region.
        boundServices: () => [new StoreRegion(sl.get(preferencesToken)), ...ProfileManifest.resolveBound(sl)],
        backupsIdle,
        // There may be no gate yet. Then there is nothing to wait for, and the promise resolves at
        // once.
        engineIdle: async () => sl.peek(engineGateToken)?.whenEngineIdle(),
        // Without a registered lease the engine counts as not lent. With one it counts as lent
        // until the lease says that it can be released.
        isEngineLent: () => sl.isRegistered(engineLeaseToken) && !sl.get(engineLeaseToken).canReleaseEngine,
        clearWebData: sl.get(clearWebDataToken),
        startUpSteps: [() => reconcileLoadedProfile()],
      }),
  );
}

/** What every profile needs when it is loaded. A disk that takes nothing keeps nobody from the wallets. */
async function reconcileLoadedProfile(isListLost = false): Promise<void> {
  // The first repair that throws ends the others for this time, and they are tried again at the
  // next load. The caller never sees the error: start and switch go on with what is in memory, and
  // the user is told that it was not saved.
  try {
    await repairLoadedProfile(isListLost);
  } catch (error) {
    AppLogger.e('Registry: what was repaired could not be stored', error);
    sl.get(storageLossesToken).report(StorageMessages.notSaved);
  }
}

/**
 * The order is part of the repair. Deletions end first, so that a wallet without its file is not
 * reported as lost when it was being deleted. Names are set right last, on the list that has been
 * compared with the files. The flag isListLost can be true only at start, since ProfileSwitcher
 * passes none.
 */
async function repairLoadedProfile(isListLost: boolean): Promise<void> {
  const registry = sl.get(walletRegistryToken);
  const preferences = sl.get(profilePreferencesToken);
  await endDeletions(preferences, registry);
  await reconcileRegistryAtStartup({
    profileId: sl.get(activeProfileToken).id,
    registry,
    storage: sl.get(secureStorageToken),
    device: sl.get(deviceToken),
    losses: sl.get(storageLossesToken),
    isListLost,
  });
  if (await keepWhatOldDecoysShared(preferences)) {
    // At start the node service is not registered yet, and there is nothing to reset. After a
    // switch it may still hold the choice made for the profile before.
    await sl.peek(nodeSelectionServiceToken)?.resetForProfile();
  }
  await hideOldAliasNames({
    indexStore: sl.get(profileIndexStoreToken),
    preferences,
    // For the loaded profile it must be the registry that the app already holds, so that the new
    // names arrive there too. For the others one is made on their own view.
    registryOf: (id) =>
      id === sl.get(activeProfileToken).id ? registry : new WalletRegistry(preferences.view(id)),
  });
  // Comes after the alias names are hidden, because that can make names equal: two wallets that
  // both lose theirs may both end as 'Zano Wallet'.
  if (await registry.dedupeDisplayNames()) {
    AppLogger.i('Registry: renamed wallets that had the same name.');
  }
  // Like its neighbours this answers whether it changed something, so an ordinary start leaves no
  // line in the log.
  if (await registry.backfillUserNamedRecords()) {
    AppLogger.i('Registry: marked names that the user had given.');
  }
  if (await registry.backfillRestorePending()) {
    AppLogger.i('Registry: ended restores that need no scan.');
  }
  const zanoWalletIds = registry.forCoin(CoinType.zano).map(({ id }) => id);
  if (await dropPreRollbackSnapshots(preferences, zanoWalletIds)) {
    AppLogger.i('Snapshots: removed Zano snapshots from before the rollback.');
  }
  if (sl.get(activeProfileToken).isDecoy) {
    // It counts before it is stored, so that nobody waits for a slow disk, nor hears of a full one.
    void tryProfileStep('a date could not be stored', () =>
      dateDecoys(preferences.view(ProfileId.real), preferences.view(sl.get(activeProfileToken).id)),
    );
  }
}

async function endDeletions(preferences: ProfilePreferences, registry: WalletRegistry): Promise<void> {
  const { files } = sl.get(deviceToken);
  const storage = sl.get(secureStorageToken);
  const deleted = await endBrokenDeletions({ preferences, registry, files, storage });
  // With two wallets and one of them deleted, nothing is cleared, as the sites may still belong to
  // the other. It is not awaited, while the purge below is.
  if (deleted.length > 0 && !registry.mayHaveWallets) {
    void clearProfileWebData(webData);
  }
  const purger = new WalletDataPurger(preferences, sl.get(appDatabaseToken));
  // One after the other. If one fails, the error ends the loop and reaches reconcileLoadedProfile.
  for (const id of deleted) {
    await purger.purge(id);
  }
}

/** The records of the decoy PINs always exist, so that nobody can tell whether there is one. */
async function ensurePinSlots(storage: SecureStorage, vault: ProfileVault): Promise<void> {
  // A secure storage that can't be read must not stop the start, so a failure is only logged.
  try {
    // As long as there is no main PIN, the vault is not touched.
    if (await storage.hasPin('primary')) {
      await vault.ensureDummySlots();
    }
  } catch (error) {
    // Only the type of the error is logged, not its message.
    AppLogger.w(`Security: PIN slots not checked (${errorType(error)}).`);
  }
}
