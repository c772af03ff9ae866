import type { CloudBackupTools } from './cloud_backup_parts';

/**
 * The backup is off here, and stays in the account. What both last agreed on outlives that: when it is on again, what was
 * changed elsewhere meanwhile must not count as changed here.
 */
export async function leaveBackup(
  { capture, index, states }: CloudBackupTools,
  forgetDecoys: () => Promise<void>,
): Promise<void> {
  await states.reset();
  await capture.disenrolLocally();
  await forgetDecoys();
  await index.clear();
}
