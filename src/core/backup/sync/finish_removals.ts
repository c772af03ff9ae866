import type { BackupPayload } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import type { RecordVersion } from '../format/records/record_version';
import { removedWalletsOf } from '../format/removed_wallets';
import { removedSeedsSection } from '../format/sections/removed_seeds_section';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import type { ResolvedBranch } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { GenerationDag } from './generation_dag';

interface NewestBackup {
  readonly header: GenerationHeader;
  readonly payload: BackupPayload;
  /** Those of which it was made, as far as this device has read them. */
  readonly branches: readonly ResolvedBranch[];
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
  { branches, dag, generations, header, payload }: NewestBackup,
): Promise<void> {
  const marks = payload.sectionOrEmpty(removedSeedsSection).live;
  if (marks.length === 0) {
    return;
  }
  const withAncestors = (id: string) => [id, ...dag.ancestorsOf(id)];
  const replaced = new Set(header.parentIds.flatMap(withAncestors));
  // A removal that was itself replaced by a later one is no longer there to be compared with.
  const unaware = new Set(
    branches
      .filter((branch) => marks.some(({ id }) => !removedWalletsOf(branch.payload).has(id)))
      .flatMap((branch) => withAncestors(branch.header.generationId)),
  );
  // Of these it is known. Were they deleted on a guess, other devices would not find their own backup in the history.
  const read = new Set(branches.map((branch) => branch.header.generationId));
  const mayHold = (id: string) =>
    unaware.has(id) || (!read.has(id) && marks.some(({ version }) => !knowsRemoval(id, version, dag)));
  const doomedIds = generations
    .map(({ stableId }) => stableId)
    .filter((id) => replaced.has(id) && mayHold(id));
  if (doomedIds.length > 0) {
    await doomed.note({ successorId: header.generationId, generations: doomedIds, keysets: [] });
    await doomed.sweep({ generations, keysets: [] });
  }
}

/** `removal` is the version of its mark: that of the generation which brought it. */
function knowsRemoval(id: string, removal: RecordVersion, dag: GenerationDag): boolean {
  const isRemoval = ({ devicePseudonym, lamport }: GenerationHeader) =>
    lamport === removal.lamport && devicePseudonym === removal.device;
  const known = dag.all.find(isRemoval)?.generationId;
  return known === undefined
    ? (dag.byId.get(id)?.lamport ?? 0) > removal.lamport
    : known === id || dag.ancestorsOf(id).has(known);
}
