/*
 * Builds the gateway between the duress mode and the cloud backup from services in the locator.
 * Both set-up functions are registered before the services are looked up.
 */
import { decoyBackupToken } from '#/core/backup/decoys/decoy_backup_token';
import { initCloudBackup } from '#/core/backup/init_cloud_backup';
import { cloudBackupServiceToken } from '#/core/backup/sync/cloud_backup_service_token';
import { activeProfileToken } from '#/core/profile/active_profile';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CloudDecoyBackupGateway } from './data/cloud_decoy_backup_gateway';
import { duressServiceToken } from './domain/duress_service';
import { initDuressService } from './init_duress_service';

export function createDecoyBackupGateway(): CloudDecoyBackupGateway {
  sl.registerOnce(initCloudBackup);
  sl.registerOnce(initDuressService);
  const profile = sl.get(activeProfileToken);
  return new CloudDecoyBackupGateway({
    service: sl.get(cloudBackupServiceToken),
    decoys: sl.get(decoyBackupToken),
    duress: sl.get(duressServiceToken),
    // Read at each call and not once here, so a gateway that was made earlier notices when the
    // profile turns into a decoy or begins to change.
    isRealSession: () => !profile.isDecoy && !profile.changing,
    clock: sl.get(deviceToken).clock,
  });
}
