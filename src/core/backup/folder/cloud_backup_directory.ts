import type { FileSystem } from '#/platform/files/file_system';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { OsBackupExclusion } from './os_backup_exclusion';

/** Holds all that the backup keeps on this device outside of the secure storage. It may not be there yet. */
export function cloudBackupDirectory(files: Pick<FileSystem, 'folders'>): string {
  return `${files.folders.applicationSupport}/cloud_backup`;
}

/** To be called before a phrase is written there, sealed as it is. */
export async function prepareCloudBackupDirectory(
  files: FileSystem,
  exclusion: OsBackupExclusion,
): Promise<string> {
  const folder = cloudBackupDirectory(files);
  await files.makeFolder(folder);
  try {
    await exclusion.exclude(folder);
  } catch (error) {
    AppLogger.e(`CloudBackup: could not exclude staging directory from OS backup (${errorType(error)})`);
    throw error;
  }
  return folder;
}
