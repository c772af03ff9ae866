import { sl } from '#/toolkit/locator';
import { isBackupThere } from './is_backup_there';
import { cloudBackupServiceToken } from './sync/cloud_backup_service_token';
import { CloudBackupStatus } from './sync/cloud_backup_status';

/** For screens that show how the backup stands beside other things. Needs the services of the first page. */
export default async function readCloudStatus(): Promise<CloudBackupStatus> {
  if (!(await isBackupThere())) {
    return CloudBackupStatus.disabled;
  }
  const { initCloudBackup } = await import('./init_cloud_backup');
  sl.registerOnce(initCloudBackup);
  return sl.get(cloudBackupServiceToken).status();
}
