import { sl } from '#/toolkit/locator';
import { fileBackupServiceToken } from './file/file_backup_service_token';
import { seedCaptureServiceToken } from './seeds/seed_capture_service_token';
import { cloudBackupServiceToken } from './sync/cloud_backup_service_token';

/** Resolves when no backup runs. It loads none: those that nobody has asked for yet do nothing. */
export async function backupsIdle(): Promise<void> {
  await sl.peek(cloudBackupServiceToken)?.idle();
  await sl.peek(fileBackupServiceToken)?.idle();
  await sl.peek(seedCaptureServiceToken)?.idle();
}
