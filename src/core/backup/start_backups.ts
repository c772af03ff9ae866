import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { prepareCloudBackupDirectory } from './folder/cloud_backup_directory';
import { osBackupExclusionToken } from './folder/os_backup_exclusion';
import { initCloudBackup } from './init_cloud_backup';
import { seedCaptureServiceToken } from './seeds/seed_capture_service_token';
import { backupSchedulerToken } from './sync/backup_scheduler_token';

/** Cleans up after the last run of the app and looks for news. Never fails. Needs the services of the first page. */
export async function startBackups(): Promise<void> {
  sl.registerOnce(initCloudBackup);
  try {
    await prepareCloudBackupDirectory(sl.get(deviceToken).files, sl.get(osBackupExclusionToken));
  } catch (error) {
    AppLogger.w(`Cloud-backup staging directory not prepared: ${errorType(error)}`);
  }
  try {
    await sl.get(seedCaptureServiceToken).sweepTemporaries();
  } catch (error) {
    AppLogger.w(`Cloud-backup temp sweep failed: ${errorType(error)}`);
  }
  sl.get(backupSchedulerToken);
}
