import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { cloudBackupDirectory } from './folder/cloud_backup_directory';

/** False for people who never had a cloud backup: they needn't wait for its code. */
export function isBackupThere(): Promise<boolean> {
  const { files } = sl.get(deviceToken);
  return files.exists(cloudBackupDirectory(files));
}
