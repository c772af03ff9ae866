import readCloudStatus from '#/core/backup/read_cloud_status';
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { type CloudProvider, deviceCloudProvider } from '#/core/backup/transport/cloud_provider';
import { hasCloudToken } from '#/core/backup/transport/has_cloud_token';
import { sl } from '#/toolkit/locator';

interface DeviceCloud {
  /** Null where there is none. */
  readonly provider: CloudProvider | null;
  readonly readStatus: (() => Promise<CloudBackupStatus>) | null;
}

export function deviceCloud(): DeviceCloud {
  return sl.get(hasCloudToken)
    ? { provider: deviceCloudProvider, readStatus: readCloudStatus }
    : { provider: null, readStatus: null };
}
