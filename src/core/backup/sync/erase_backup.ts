/*
 * Empties the account kind by kind, and only then leaves the backup and clears the local
 * baselines; with a decoy loaded it touches nothing and gives 0.
 */
import { AppLogger } from '../../utils/logger';
import type { CloudBackupTools } from './cloud_backup_parts';
import { leaveBackup } from './leave_backup';
import { requireSameAccount } from './read_account';

/** Deletes everything from the account and switches the backup off. Gives how many objects that were. */
export async function eraseBackup(tools: CloudBackupTools): Promise<number> {
  const { baselines, decoyLoaded, decoys, store } = tools;
  if (decoyLoaded()) {
    return 0;
  }
  await requireSameAccount(tools);
  let deleted = 0;
  // Generations go first: if a deletion throws midway, those that remain still have their keysets.
  // The backup then also stays on, since leaving it comes after the loop.
  for (const kind of ['generation', 'keyset'] as const) {
    for (const { stableId } of await store.listAll(kind)) {
      await store.deleteByStableId(kind, stableId);
      deleted += 1;
    }
  }
  await leaveBackup(tools, async () => decoys?.forgetEverything());
  await baselines.clear();
  AppLogger.i(`CloudBackup: erased the account's backup (${deleted} object(s)) and disabled.`);
  return deleted;
}
