/*
 * Registers onboarding's two ways into the cloud backup, resuming a restore and offering a backup.
 * Without a cloud neither token is registered.
 */
import { deviceCloudProvider } from '#/core/backup/transport/cloud_provider';
import { hasCloudToken } from '#/core/backup/transport/has_cloud_token';
import { cloudRestoreEntryToken } from '#/features/onboarding/domain/cloud_restore_entry';
import { cloudBackupOfferToken } from '#/features/onboarding/presentation/cloud_backup_offer';
import { late } from '#/toolkit/late';
import { sl } from '#/toolkit/locator';
import { LateCloudBackupOffer } from './late_cloud_backup_offer';

/** What onboarding asks of the cloud backup. */
export function initCloudRestore(): void {
  // Read at once, so hasCloudToken has to be registered before this runs.
  if (sl.get(hasCloudToken)) {
    sl.registerSingleton(cloudRestoreEntryToken, {
      provider: deviceCloudProvider,
      pendingResume: late(() => import('./pending_restore')),
    });
    // A factory, because an offer that was closed stays closed.
    sl.registerFactory(cloudBackupOfferToken, () => new LateCloudBackupOffer());
  }
}
