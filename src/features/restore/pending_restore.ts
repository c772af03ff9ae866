import { initCloudBackup } from '#/core/backup/init_cloud_backup';
import { cloudRestoreRunnerToken } from '#/core/backup/restore/cloud_restore_runner_token';
import { sl } from '#/toolkit/locator';

/** The journal of a restore from the cloud that was stopped on its way. */
export default async function readPendingRestore(): Promise<object | null> {
  sl.registerOnce(initCloudBackup);
  return sl.get(cloudRestoreRunnerToken).pendingResume();
}
