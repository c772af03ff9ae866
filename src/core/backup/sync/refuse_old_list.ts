import { CloudStoreException } from '../transport/cloud_store_exception';
import type { BranchResolution } from './branch_resolution';
import type { CloudBackupSyncState } from './cloud_backup_sync_state';
import type { RemoteSnapshot } from './remote_snapshot';

type Failures = Pick<CloudBackupSyncState, 'consecutiveFailures' | 'lastErrorKind'>;

/** After so many old lists in a row the newest backup is lost. */
const listsBeforeLost = 3;

/**
 * A cloud may answer with a list from before this device's last backup, or deliver what took its place before the key to
 * it. Whoever went on from there would undo what came after it: a removed phrase would lie in the account again.
 */
export function refuseOldList(
  {
    dag,
    generationRefs,
    keysetRefs,
    keysets,
  }: Pick<RemoteSnapshot, 'dag' | 'generationRefs' | 'keysetRefs' | 'keysets'>,
  state: Failures & Pick<CloudBackupSyncState, 'lastVerifiedGenerationId' | 'lastVerifiedLamport'>,
): void {
  const { lastVerifiedGenerationId, lastVerifiedLamport } = state;
  const isReadable = keysets.some(({ keysetId }) => keysetRefs.has(keysetId));
  const isOld =
    lastVerifiedGenerationId !== null &&
    !generationRefs.has(lastVerifiedGenerationId) &&
    !(dag.hasNewerThan(lastVerifiedLamport) && isReadable);
  if (isOld && !isLost(state)) {
    throw new CloudStoreException('incompleteListing', 'the account does not list the newest backup');
  }
}

/** The same where all that an old list names was replaced and deleted since. */
export function refuseGoneBackups(
  { branches }: Pick<BranchResolution, 'branches'>,
  { entries }: Pick<RemoteSnapshot, 'entries'>,
  state: Failures & Pick<CloudBackupSyncState, 'lastVerifiedGenerationId'>,
): void {
  const wasReadable = entries.get(state.lastVerifiedGenerationId ?? '')?.verdict === 'verified';
  if (branches.length === 0 && wasReadable && !isLost(state)) {
    throw new CloudStoreException('incompleteListing', 'no listed backup is there any more');
  }
}

function isLost({ consecutiveFailures, lastErrorKind }: Failures): boolean {
  return lastErrorKind === 'incompleteListing' && consecutiveFailures >= listsBeforeLost;
}
