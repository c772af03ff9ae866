/*
 * Gives the cloud provider and the function that reads its status, or null for both where the
 * cloud isn't shown.
 */
import readCloudStatus from '#/core/backup/read_cloud_status';
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { type CloudProvider, deviceCloudProvider } from '#/core/backup/transport/cloud_provider';
import { showsCloud } from '#/core/backup/transport/shows_cloud';

interface DeviceCloud {
  /** Null where none is shown. */
  readonly provider: CloudProvider | null;
  /**
   * Handed over uncalled, so the caller decides when to read and can do so again.
   */
  readonly readStatus: (() => Promise<CloudBackupStatus>) | null;
}

export function deviceCloud(): DeviceCloud {
  return showsCloud()
    ? { provider: deviceCloudProvider, readStatus: readCloudStatus }
    : { provider: null, readStatus: null };
}
