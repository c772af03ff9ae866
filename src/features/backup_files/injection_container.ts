/*
 * Registers what is needed to write a backup file and to restore from one. The port to the
 * device's file dialogs is made first, from a way to ask for a tap, and is then handed to the
 * cubit that creates or opens a file. The contents of an opened file go to a restore bloc of their
 * own. Dependencies are looked up inside the factories, so they must be registered by the time one
 * is used, not before this runs.
 */
import { backupFilePortToken } from '#/core/backup/file/backup_file_port';
import { fileBackupServiceToken } from '#/core/backup/file/file_backup_service_token';
import { FileRestoreSource } from '#/core/backup/file/file_restore_source';
import { MethodChannelBackupFilePort } from '#/core/backup/file/method_channel_backup_file_port';
import { initCloudBackup } from '#/core/backup/init_cloud_backup';
import { networkInfoToken } from '#/core/network/network_info';
import { checkSeedReauthOptionsToken } from '#/core/seed_access/check_seed_reauth_options';
import { initSeedAccess } from '#/core/seed_access/init_seed_access';
import { reauthenticateForSeedToken } from '#/core/seed_access/reauthenticate_for_seed';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { CloudRestoreBloc } from '#/features/restore/presentation/cloud_restore_bloc';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import {
  CreateBackupFileCubit,
  createBackupFileCubitToken,
} from './presentation/create/create_backup_file_cubit';
import { fileRestoreBlocToken } from './presentation/open/file_restore_bloc_token';
import { OpenBackupFileCubit, openBackupFileCubitToken } from './presentation/open/open_backup_file_cubit';

export function initBackupFileDependencies(): void {
  sl.registerOnce(initCloudBackup);
  sl.registerOnce(initSeedAccess);
  sl.registerFactory(
    backupFilePortToken,
    (askForTap) => new MethodChannelBackupFilePort({ channels: sl.get(deviceToken).channels, askForTap }),
  );
  // The port is a parameter because it needs askForTap, which depends on the router of the screen.
  sl.registerFactory(
    createBackupFileCubitToken,
    (port) =>
      new CreateBackupFileCubit({
        port,
        service: sl.get(fileBackupServiceToken),
        checkOptions: sl.get(checkSeedReauthOptionsToken),
        reauthenticate: sl.get(reauthenticateForSeedToken),
      }),
  );
  sl.registerFactory(
    openBackupFileCubitToken,
    (port) => new OpenBackupFileCubit({ port, service: sl.get(fileBackupServiceToken) }),
  );
  // A file is restored by the same bloc as a cloud backup, with FileRestoreSource feeding it the
  // contents. Provider and decoys are null here.
  sl.registerFactory(
    fileRestoreBlocToken,
    (contents) =>
      new CloudRestoreBloc({
        source: new FileRestoreSource(sl.get(fileBackupServiceToken), contents),
        // Asked anew at each call, so a PIN set in the meantime counts.
        hasPin: () => sl.get(secureStorageToken).hasPin('primary'),
        provider: null,
        decoys: null,
        network: sl.get(networkInfoToken),
      }),
  );
}
