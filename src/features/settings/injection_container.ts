/*
 * Registers how the bloc of the settings screen is made. The alias and duress set-ups are
 * registered first, then a factory that gathers the bloc's services from the locator. The tokens
 * are looked up when the factory runs, so the services behind them need to be registered by then
 * and not earlier.
 */
import readCloudStatus from '#/core/backup/read_cloud_status';
import { showsCloud } from '#/core/backup/transport/shows_cloud';
import { deleteWalletToken } from '#/core/lifecycle/remove/delete_wallet';
import { renameWalletToken } from '#/core/lifecycle/rename_wallet';
import { biometricPreferenceToken } from '#/core/profile/biometric_preference';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { BackupReminderStore } from '#/core/wallet_data/backup_reminder_store';
import { initAliasDependencies } from '#/features/aliases/injection_container';
import { decoyBackupGatewayToken } from '#/features/duress/domain/decoy_backup_gateway';
import { duressServiceToken } from '#/features/duress/domain/duress_service';
import { initDuressService } from '#/features/duress/init_duress_service';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { SettingsBloc, settingsBlocToken } from './presentation/settings_bloc';

export function initSettingsDependencies(): void {
  sl.registerOnce(initAliasDependencies);
  sl.registerOnce(initDuressService);
  // The reminder store is made here over the same preferences and clock as the rest.
  // readCloudStatus is null where the cloud isn't shown, which tells the bloc that there is no
  // cloud backup to ask about.
  sl.registerFactory(settingsBlocToken, () => {
    const { clock } = sl.get(deviceToken);
    const preferences = sl.get(preferencesToken);
    return new SettingsBloc({
      clock,
      biometrics: sl.get(biometricPreferenceToken),
      activeWallet: sl.get(activeWalletStoreToken),
      registry: sl.get(walletRegistryToken),
      renameWallet: sl.get(renameWalletToken),
      deleteWallet: sl.get(deleteWalletToken),
      losses: sl.get(storageLossesToken),
      backupReminder: new BackupReminderStore(preferences, clock),
      sharedNotes: sl.get(sharedNotesSyncServiceToken),
      readCloudStatus: showsCloud() ? readCloudStatus : null,
      duress: sl.get(duressServiceToken),
      restorableDecoys: countRestorableDecoys,
      // The snack bars are looked up when a message comes, not when the bloc is made.
      onLateFailure: (message) => sl.get(snackBarsToken).show(message),
    });
  });
}

/**
 * The gateway may be unregistered, so that is checked before it is asked for. Without it, or with
 * no backup to view, the count is 0. An error from view() goes on to the caller.
 */
async function countRestorableDecoys(): Promise<number> {
  const isThere = sl.isRegistered(decoyBackupGatewayToken);
  const backup = isThere ? await sl.get(decoyBackupGatewayToken).view() : null;
  return backup?.restorable ?? 0;
}
