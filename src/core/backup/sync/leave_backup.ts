import type { CloudBackupTools } from './cloud_backup_parts';

/** This device forgets the backup, which stays in the account. */
export async function leaveBackup(
  { baselines, capture, index, states }: CloudBackupTools,
  forgetDecoys: () => Promise<void>,
): Promise<void> {
  await states.reset();
  await capture.disenrolLocally();
  await forgetDecoys();
  await index.clear();
  await baselines.clear();
}
