import type { CloudBackupTools } from './cloud_backup_parts';
import type { IndexedGeneration } from './indexed_generation';
import { judgeGeneration, newlyJudged } from './judge_generation';
import type { RemoteSnapshot } from './remote_snapshot';

/** Opens generations that no sync had to open, as others had replaced them. Gives all entries with what was found. */
export async function openReplaced(
  { index, store }: Pick<CloudBackupTools, 'index' | 'store'>,
  snapshot: RemoteSnapshot,
  ids: readonly string[],
): Promise<ReadonlyMap<string, IndexedGeneration>> {
  const entries = new Map(snapshot.entries);
  for (const id of ids) {
    const entry = entries.get(id);
    const judged = entry && newlyJudged(entry, await judgeGeneration(entry, { index, snapshot, store }));
    if (judged) {
      await index.put(judged);
      entries.set(id, judged);
    }
  }
  return entries;
}
