import { CloudStoreException } from '../transport/cloud_store_exception';
import type { CloudBackupSyncState } from './cloud_backup_sync_state';
import type { RemoteSnapshot } from './remote_snapshot';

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
  {
    consecutiveFailures,
    lastErrorKind,
    lastVerifiedGenerationId,
    lastVerifiedLamport,
  }: Pick<
    CloudBackupSyncState,
    'consecutiveFailures' | 'lastErrorKind' | 'lastVerifiedGenerationId' | 'lastVerifiedLamport'
  >,
): void {
  const hasNewer = dag.nextLamport > (lastVerifiedLamport ?? 0) + 1;
  const isReadable = keysets.some(({ keysetId }) => keysetRefs.has(keysetId));
  const isOld =
    lastVerifiedGenerationId !== null &&
    !generationRefs.has(lastVerifiedGenerationId) &&
    !(hasNewer && isReadable);
  const isLost = lastErrorKind === 'incompleteListing' && consecutiveFailures >= listsBeforeLost;
  if (isOld && !isLost) {
    throw new CloudStoreException('incompleteListing', 'the account does not list the newest backup');
  }
}
