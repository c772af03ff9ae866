import { wipeKeysets } from '../format/wipe_keysets';
import type { CloudAccountStatus } from '../transport/cloud_account_status';
import { refuseOtherAccount, refuseUnavailable } from './account_errors';
import type { BranchResolution } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { RemoteSnapshot } from './remote_snapshot';
import { BackupStateException } from './sync_exceptions';

/** Throws while the backup is off or a decoy profile is loaded. */
export async function requireBackupOn({
  decoyLoaded,
  states,
}: Pick<CloudBackupTools, 'decoyLoaded' | 'states'>): Promise<void> {
  const { enabled } = await states.read();
  if (!enabled || decoyLoaded()) {
    throw new BackupStateException('cloud backup is not enabled');
  }
}

/** Throws unless the account can be reached with which the backup was switched on. Gives it. */
export async function requireSameAccount({
  states,
  store,
}: Pick<CloudBackupTools, 'states' | 'store'>): Promise<CloudAccountStatus> {
  const status = await store.accountStatus();
  refuseUnavailable(status);
  refuseOtherAccount(status, (await states.read()).accountKey);
  return status;
}

/** The keysets of the snapshot are wiped by then. */
export async function readAccount({ catalog, tips }: Pick<CloudBackupTools, 'catalog' | 'tips'>): Promise<{
  readonly snapshot: RemoteSnapshot;
  readonly resolution: BranchResolution;
}> {
  const snapshot = await catalog.snapshot();
  try {
    return { snapshot, resolution: await tips.resolve(snapshot) };
  } finally {
    wipeKeysets(snapshot.keysets);
  }
}
