import type { BackupPayload } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import { removedSeedsSection } from '../format/sections/removed_seeds_section';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { GenerationDag } from './generation_dag';

interface NewestBackup {
  readonly header: GenerationHeader;
  readonly payload: BackupPayload;
  /** The history that it continues. */
  readonly dag: GenerationDag;
  /** All that the account lists, the newest one too. */
  readonly generations: readonly RemoteObjectRef[];
}

/**
 * Deletes generations that still hold the phrase of a wallet which the user took out of the backup: the device that did so
 * may have lost the connection in the middle, and others went on without knowing of it.
 */
export async function finishRemovals(
  { doomed }: Pick<CloudBackupTools, 'doomed'>,
  { dag, generations, header, payload }: NewestBackup,
): Promise<void> {
  const marks = payload.sectionOrEmpty(removedSeedsSection).live;
  const removals = marks.flatMap(({ version: { device, lamport } }) =>
    dag.all.filter((other) => other.lamport === lamport && other.devicePseudonym === device),
  );
  if (removals.length === 0) {
    return;
  }
  const replaced = new Set(header.parentIds.flatMap((id) => [id, ...dag.ancestorsOf(id)]));
  const knowsAll = (id: string) =>
    removals.every(({ generationId }) => generationId === id || dag.ancestorsOf(id).has(generationId));
  const doomedIds = generations
    .map(({ stableId }) => stableId)
    .filter((id) => replaced.has(id) && !knowsAll(id));
  if (doomedIds.length > 0) {
    await doomed.note({ successorId: header.generationId, generations: doomedIds, keysets: [] });
    await doomed.sweep({ generations, keysets: [] });
  }
}
