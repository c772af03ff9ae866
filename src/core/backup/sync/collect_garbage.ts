import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { RemoteSnapshot } from './remote_snapshot';
import { RetentionPolicy } from './retention_policy';
import { wipeKeysets } from './wipe_keysets';

type GarbageTools = Pick<CloudBackupTools, 'catalog' | 'clock' | 'states' | 'store'>;

/** Deletes old generations that `publishedId` has replaced. Whatever goes wrong, the next publish tries again. */
export async function collectGarbage(
  { catalog, clock, states, store }: GarbageTools,
  publishedId: string,
): Promise<void> {
  let snapshot: RemoteSnapshot;
  try {
    snapshot = await catalog.snapshot();
    wipeKeysets(snapshot.keysets);
  } catch (error) {
    AppLogger.w(`CloudBackup: second listing failed (${errorType(error)}); no cleanup this round.`);
    return;
  }
  const { dag, entries, generationRefs } = snapshot;
  const decision = RetentionPolicy.decide({ dag, entries, nowMs: clock.now(), publishedId });
  if (decision.reason !== null) {
    AppLogger.d(`CloudBackup: retention skipped (${decision.reason}).`);
    return;
  }
  let deleted = 0;
  for (const id of decision.delete) {
    try {
      await store.deleteByStableId('generation', id);
      deleted += 1;
    } catch (error) {
      AppLogger.w(`CloudBackup: could not delete old generation ${id} (${errorType(error)}).`);
    }
  }
  if (deleted > 0) {
    AppLogger.i(`CloudBackup: retention removed ${deleted} old generation(s).`);
    const remoteGenerationCount = Math.max(0, generationRefs.size - deleted);
    await states.update((state) => state.copyWith({ remoteGenerationCount }));
  }
}
