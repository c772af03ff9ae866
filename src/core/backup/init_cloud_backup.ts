/*
 * Registers the cloud backup with the service locator and wires its parts together. The store, the
 * decoy backup, the service and the scheduler are made when somebody first asks for them. On a
 * device with a cloud, the first request for the service also brings up the scheduler a microtask
 * later. The scheduler then hooks itself to seed capture, wallet registry and decoy backup, whose
 * changes reach it as reasons. Decoy wallets have a folder, an outbox and a coverage store of
 * their own.
 */
import { deviceToken } from '#/platform/device';
import { sl, token } from '#/toolkit/locator';
import { secureRandom } from '../crypto/secure_random';
import { activeProfileToken } from '../profile/active_profile';
import { decoyProfilesToken } from '../profile/decoy_profiles';
import { ProfileId } from '../profile/profile_id';
import { profileIndexStoreToken } from '../profile/profile_index_store';
import { profilePreferencesToken } from '../profile/profile_preferences';
import { WalletRegistry, walletRegistryToken } from '../registry/wallet_registry';
import { collectorSetToken } from './collectors/collector_set';
import { initCollectors } from './collectors/init_collectors';
import { DecoyBackup } from './decoys/decoy_backup';
import { decoyBackupToken } from './decoys/decoy_backup_token';
import { cloudBackupDirectory } from './folder/cloud_backup_directory';
import { initRestores } from './init_restores';
import { backupKeysetStoreToken } from './seeds/backup_keyset_store';
import { initSeedCapture, newSeedCapture, newSeedOutbox } from './seeds/init_seed_capture';
import { seedCaptureServiceToken } from './seeds/seed_capture_service_token';
import { SeedCoverageStore, seedCoverageStoreToken } from './seeds/seed_coverage_store';
import { seedOutboxToken } from './seeds/seed_outbox';
import { BackupScheduler } from './sync/backup_scheduler';
import { backupSchedulerToken } from './sync/backup_scheduler_token';
import { BaselineKeeper } from './sync/baseline_keeper';
import { CloudBackupService } from './sync/cloud_backup_service';
import { cloudBackupServiceToken } from './sync/cloud_backup_service_token';
import { followForeground } from './sync/follow_foreground';
import { GenerationIndex } from './sync/generation_index';
import { LostSections } from './sync/lost_sections';
import { newDevicePseudonym } from './sync/new_device_pseudonym';
import { SyncStateStore } from './sync/sync_state_store';
import type { BackupGenerationStore } from './transport/backup_generation_store';
import { deviceCloudProvider } from './transport/cloud_provider';
import { hasCloudToken } from './transport/has_cloud_token';
import { PlatformChannelBackupGenerationStore } from './transport/platform_channel_backup_generation_store';
import { ProfileGuardedBackupStore } from './transport/profile_guarded_backup_store';
import { UnsupportedBackupGenerationStore } from './transport/unsupported_backup_generation_store';

export const backupGenerationStoreToken = token<BackupGenerationStore>('BackupGenerationStore');

/** The backup and whatever restores from one. It looks for news by itself from the moment that somebody asks for it. */
export function initCloudBackup(): void {
  sl.registerOnce(initSeedCapture);
  sl.registerOnce(initCollectors);
  const hasCloud = sl.get(hasCloudToken);
  initRestores({
    decoyLoaded,
    hasCloud,
    // Looks the scheduler up when a change comes, not now: its factory is registered further down,
    // and making it also makes the service. Without a cloud the change is dropped here, so no
    // scheduler comes to life for it.
    onLocalChange: (reason) => {
      if (hasCloud) {
        sl.get(backupSchedulerToken).onLocalChange(reason);
      }
    },
  });
  sl.registerLazySingleton(backupGenerationStoreToken, newStore);
  sl.registerLazySingleton(decoyBackupToken, newDecoyBackup);
  sl.registerLazySingleton(cloudBackupServiceToken, () => {
    // Without a cloud a sync would pause the backup until the user switches it on again.
    if (hasCloud) {
      // The scheduler asks for the service itself.
      queueMicrotask(() => sl.get(backupSchedulerToken));
    }
    // This factory is synchronous, so the microtask can't run before it has returned. The
    // scheduler then gets the finished service and doesn't ask for one that is still being made.
    return newService();
  });
  sl.registerLazySingleton(backupSchedulerToken, () => {
    const { clock, lifecycle } = sl.get(deviceToken);
    const scheduler = new BackupScheduler(sl.get(cloudBackupServiceToken), clock);
    const tell = (reason: string) => scheduler.onLocalChange(reason);
    // Until the scheduler is made, these hooks aren't set and changes don't reach it through them.
    // The registry's callback takes the reason itself; the other two carry a fixed one.
    sl.get(seedCaptureServiceToken).onSealed = () => tell('seed');
    sl.get(walletRegistryToken).onLocalChange = tell;
    sl.get(decoyBackupToken).onChanged = () => tell('decoys');
    followForeground(lifecycle, scheduler);
    return scheduler;
  });
}

/** Also true while the profile changes. */
function decoyLoaded(): boolean {
  // Handed around as a function, not as a value: those who hold it outlive a change of profile and
  // have to ask again each time.
  const profile = sl.get(activeProfileToken);
  return profile.isDecoy || profile.changing;
}

/**
 * The guard goes around either store, so the profile is checked the same way with and without a
 * cloud.
 */
function newStore(): BackupGenerationStore {
  const { channels } = sl.get(deviceToken);
  const store = sl.get(hasCloudToken)
    ? new PlatformChannelBackupGenerationStore(deviceCloudProvider, channels)
    : new UnsupportedBackupGenerationStore();
  return new ProfileGuardedBackupStore(store, decoyLoaded, sl.get(activeProfileToken).changingNow);
}

function newService(): CloudBackupService {
  const { clock, files } = sl.get(deviceToken);
  const folder = cloudBackupDirectory(files);
  const store = sl.get(backupGenerationStoreToken);
  const collectors = sl.get(collectorSetToken);
  // The preferences are those of the real profile, whichever one is active when the service is
  // made.
  const losses = new LostSections(sl.get(profilePreferencesToken).view(ProfileId.real), collectors);
  return new CloudBackupService({
    clock,
    collectors,
    decoyLoaded,
    store,
    random: secureRandom,
    keysets: sl.get(backupKeysetStoreToken),
    outbox: sl.get(seedOutboxToken),
    coverage: sl.get(seedCoverageStoreToken),
    registry: sl.get(walletRegistryToken),
    capture: sl.get(seedCaptureServiceToken),
    states: new SyncStateStore(files, folder, newDevicePseudonym),
    index: new GenerationIndex(files, folder),
    baselines: new BaselineKeeper({ files, folder, losses }),
    decoys: sl.get(decoyBackupToken),
    // Looked up only when decoys are renamed, so making the service doesn't make the decoy
    // profiles too.
    renameDecoysOf: (...renamed) => sl.get(decoyProfilesToken).renameDecoysOf(...renamed),
  });
}

/**
 * The outbox and the coverage store are made once and go both to the `DecoyBackup` and to each
 * capture that it asks for. They have to stay the same instances: with a second outbox, the backup
 * wouldn't hold the one that its capture was given.
 */
function newDecoyBackup(): DecoyBackup {
  const { clock, files } = sl.get(deviceToken);
  const folder = `${cloudBackupDirectory(files)}/decoys`;
  const preferences = sl.get(profilePreferencesToken);
  const outbox = newSeedOutbox(folder);
  const coverage = new SeedCoverageStore(files, folder);
  return new DecoyBackup({
    clock,
    coverage,
    decoyLoaded,
    files,
    folder,
    outbox,
    preferences: preferences.view(ProfileId.real),
    // Asks the index on every call, so the answer follows a decoy that was added or removed since.
    // Null means that the real profile has no decoy; otherwise the registry reads the decoy's own
    // preferences.
    async registry() {
      const decoy = (await sl.get(profileIndexStoreToken).read()).childOf(ProfileId.real);
      return decoy === null ? null : new WalletRegistry(preferences.view(decoy));
    },
    newCapture: (registry) => newSeedCapture({ coverage, outbox, registry }),
  });
}
