/*
 * Registers what the cloud backup settings need and tells the locator how to build their bloc. The
 * bloc gets its services from the locator, and restoring to this device is wired through the
 * restore runner if one is registered.
 */
import { backupGenerationStoreToken, initCloudBackup } from '#/core/backup/init_cloud_backup';
import { cloudRestoreRunnerToken } from '#/core/backup/restore/cloud_restore_runner_token';
import { backupSchedulerToken } from '#/core/backup/sync/backup_scheduler_token';
import { cloudBackupServiceToken } from '#/core/backup/sync/cloud_backup_service_token';
import { cloudNetwork } from '#/core/backup/transport/cloud_network';
import { checkSeedReauthOptionsToken } from '#/core/seed_access/check_seed_reauth_options';
import { initSeedAccess } from '#/core/seed_access/init_seed_access';
import { reauthenticateForSeedToken } from '#/core/seed_access/reauthenticate_for_seed';
import { sl } from '#/toolkit/locator';
import { InterruptedRestore } from './domain/interrupted_restore';
import {
  CloudBackupSettingsBloc,
  cloudBackupSettingsBlocToken,
} from './presentation/cloud_backup_settings_bloc';

export function initCloudBackupSettings(): void {
  // Both must be registered before the factory runs, as it takes its services from the locator.
  sl.registerOnce(initSeedAccess);
  sl.registerOnce(initCloudBackup);
  sl.registerFactory(cloudBackupSettingsBlocToken, () => {
    const service = sl.get(cloudBackupServiceToken);
    // Without a runner the bloc gets null for restoreToThisDevice, and no interrupted restore is
    // ever reported.
    const runner = sl.isRegistered(cloudRestoreRunnerToken) ? sl.get(cloudRestoreRunnerToken) : null;
    return new CloudBackupSettingsBloc({
      service,
      scheduler: sl.get(backupSchedulerToken),
      store: sl.get(backupGenerationStoreToken),
      checkOptions: sl.get(checkSeedReauthOptionsToken),
      reauthenticate: sl.get(reauthenticateForSeedToken),
      network: cloudNetwork(),
      restoreToThisDevice:
        runner &&
        ((fingerprint) => service.restoreToThisDevice(fingerprint, (seed) => runner.restoreSeed(seed))),
      interruptedRestore: async () => {
        // Folds "no runner" and "nothing to resume" into one null.
        const journal = (await runner?.pendingResume()) ?? null;
        // Only counts leave the journal: three restored entries of a total of 8 become restored 3,
        // total 8.
        return journal && new InterruptedRestore({ restored: journal.restored.size, total: journal.total });
      },
    });
  });
}
