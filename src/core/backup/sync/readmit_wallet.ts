/*
 * Puts a wallet that was removed from the backup back into it: its fingerprint is noted in the
 * sync state, its coverage is set back, its phrase is read, and a sync follows.
 */
import type { CloudBackupTools } from './cloud_backup_parts';
import { requireBackupOn } from './read_account';
import { runSync } from './run_sync';
import { BackupStateException } from './sync_exceptions';
import type { SyncOutcome } from './sync_outcome';
import { isRemovedByUser } from './wallet_backup_status';

/** Takes a wallet that the user had removed back into the backup. */
export async function readmitWallet(tools: CloudBackupTools, walletId: string): Promise<SyncOutcome> {
  const { capture, clock, coverage, registry, states } = tools;
  await requireBackupOn(tools);
  const known = await coverage.forWallet(walletId);
  const fingerprint = known?.fingerprint ?? null;
  if (!registry.byId(walletId) || !known || !isRemovedByUser(known) || fingerprint === null) {
    throw new BackupStateException('the wallet is not one removed from the backup');
  }
  // This is noted before the phrase is read, so the wish outlasts a failure in the steps after it.
  // The Set keeps a fingerprint once, however often it is asked for.
  await states.update((state) =>
    state.dirtyFor('readmit').copyWith({ readmit: [...new Set([...state.readmit, fingerprint])] }),
  );
  await coverage.put(known.copyWith({ state: 'notCaptured', updatedAtMs: clock.now() }));
  await capture.captureWallet(walletId);
  return runSync(tools, 'manual');
}
