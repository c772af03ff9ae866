/*
 * Tells the locator how to build the bloc of the restore screen and the cubit of the backup offer.
 * The backup and duress registrations come first, and the factories look their parts up only when
 * a bloc or cubit is made.
 */
import { backupGenerationStoreToken, initCloudBackup } from '#/core/backup/init_cloud_backup';
import { cloudRestoreRunnerToken } from '#/core/backup/restore/cloud_restore_runner_token';
import { CloudRestoreSource } from '#/core/backup/restore/cloud_restore_source';
import { cloudBackupServiceToken } from '#/core/backup/sync/cloud_backup_service_token';
import { cloudNetwork } from '#/core/backup/transport/cloud_network';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { initDuressDependencies } from '#/features/duress/injection_container';
import { lateDecoyBackupGateway } from '#/features/duress/late_decoy_backup_gateway';
import { sl } from '#/toolkit/locator';
import { CloudRestoreBloc, cloudRestoreBlocToken } from './presentation/cloud_restore_bloc';
import {
  CloudBackupOfferCubit,
  cloudBackupOfferCubitToken,
} from './presentation/offer/cloud_backup_offer_cubit';

export function initRestoreDependencies(): void {
  // Reading a pending restore registers the cloud backup too, so it may have been done by now;
  // registerOnce allows for either order.
  sl.registerOnce(initCloudBackup);
  sl.registerOnce(initDuressDependencies);
  sl.registerFactory(
    cloudRestoreBlocToken,
    () =>
      new CloudRestoreBloc({
        source: new CloudRestoreSource(sl.get(cloudBackupServiceToken), sl.get(cloudRestoreRunnerToken)),
        // A function, so each planning asks anew and a retry notices a PIN that was created in the
        // meantime.
        hasPin: () => sl.get(secureStorageToken).hasPin('primary'),
        provider: sl.get(backupGenerationStoreToken).provider,
        decoys: lateDecoyBackupGateway,
        network: cloudNetwork(),
      }),
  );
  sl.registerFactory(
    cloudBackupOfferCubitToken,
    () =>
      new CloudBackupOfferCubit({
        service: sl.get(cloudBackupServiceToken),
        store: sl.get(backupGenerationStoreToken),
        network: cloudNetwork(),
        // Looked up when the cubit asks, not when it is built, so it gets the wallet that is
        // active at that moment.
        newWalletId: () => sl.get(activeWalletStoreToken).activeWalletId,
      }),
  );
}
