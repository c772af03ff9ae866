/*
 * Cleans up the account after a publish: it lists what is there, lets the retention policy choose,
 * and deletes the chosen generations one by one. Where the policy names generations as unread,
 * some of them are opened first and it decides again on the entries this gives. A failure before
 * the deletions ends the round with nothing deleted.
 */
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { wipeKeysets } from '../format/wipe_keysets';
import type { CloudBackupTools } from './cloud_backup_parts';
import { openReplaced } from './open_replaced';
import type { RemoteSnapshot } from './remote_snapshot';
import { RetentionPolicy } from './retention_policy';

type GarbageTools = Pick<CloudBackupTools, 'catalog' | 'clock' | 'index' | 'states' | 'store'>;

/** Each is a download. The next publish goes on with the rest. */
const mostOpened = 20;

/** Deletes old generations that `publishedId` has replaced. Whatever goes wrong, the next publish tries again. */
export async function collectGarbage(tools: GarbageTools, publishedId: string): Promise<void> {
  const { catalog, clock, states, store } = tools;
  let snapshot: RemoteSnapshot;
  try {
    snapshot = await catalog.snapshot();
  } catch (error) {
    AppLogger.w(`CloudBackup: second listing failed (${errorType(error)}); no cleanup this round.`);
    return;
  }
  const { dag, generationRefs } = snapshot;
  const decide = (entries: RemoteSnapshot['entries']) =>
    RetentionPolicy.decide({ dag, entries, nowMs: clock.now(), publishedId });
  let decision = decide(snapshot.entries);
  try {
    if (decision.unread.size > 0) {
      // Of 50 unread ones, the first 20 are opened now and 30 are left.
      const ids = [...decision.unread].slice(0, mostOpened);
      decision = decide(await openReplaced(tools, snapshot, ids));
    }
  } catch (error) {
    AppLogger.w(`CloudBackup: could not open old generations (${errorType(error)}); no cleanup this round.`);
    return;
  } finally {
    // Runs on the early return above too. The deletions below need only ids, so the keysets can go
    // here.
    wipeKeysets(snapshot.keysets);
  }
  if (decision.reason !== null) {
    AppLogger.d(`CloudBackup: retention skipped (${decision.reason}).`);
    return;
  }
  let deleted = 0;
  for (const id of decision.delete) {
    // Caught for each id, so that one failure neither stops the rest nor counts as deleted.
    try {
      await store.deleteByStableId('generation', id);
      deleted += 1;
    } catch (error) {
      AppLogger.w(`CloudBackup: could not delete old generation ${id} (${errorType(error)}).`);
    }
  }
  if (deleted > 0) {
    AppLogger.i(`CloudBackup: retention removed ${deleted} old generation(s).`);
    // With 12 listed, 5 chosen and one failure, 4 are gone and 8 is stored.
    const remoteGenerationCount = Math.max(0, generationRefs.size - deleted);
    await states.update((state) => state.copyWith({ remoteGenerationCount }));
  }
}
