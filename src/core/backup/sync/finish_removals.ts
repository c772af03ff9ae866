import type { BackupPayload } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import type { RecordVersion } from '../format/records/record_version';
import { removedWalletsOf } from '../format/removed_wallets';
import { removedSeedsSection } from '../format/sections/removed_seeds_section';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import type { ResolvedBranch } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { GenerationDag } from './generation_dag';

type Tools = Pick<CloudBackupTools, 'doomed'>;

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
 * To be called before the newest backup is uploaded. Only now it is known which of those before it know of a removal. Once it
 * has arrived, `DoomedObjects` confirms the plan and sweeps.
 */
export async function planRemovals({ doomed }: Tools, newest: NewestBackup): Promise<void> {
  await doomed.confirm(replacedBy(newest));
  const generations = outdatedBy(newest);
  if (generations.length > 0) {
    await doomed.plan({ successorId: newest.header.generationId, generations, keysets: [] });
  }
}

/**
 * Deletes generations that still hold the phrase of a wallet which the user took out of the backup: the device that did so
 * may have lost the connection in the middle, and others went on without knowing of it.
 */
export async function finishRemovals({ doomed }: Tools, newest: NewestBackup): Promise<void> {
  const { generations, header } = newest;
  const successorId = header.generationId;
  await doomed.confirm(new Set([successorId, ...replacedBy(newest)]));
  const outdated = outdatedBy(newest);
  if (outdated.length > 0) {
    await doomed.note({ successorId, generations: outdated, keysets: [] });
  }
  await doomed.sweep({ generations, keysets: [] });
}

function replacedBy({ dag, header }: Pick<NewestBackup, 'dag' | 'header'>): ReadonlySet<string> {
  return new Set(header.parentIds.flatMap((id) => [id, ...dag.ancestorsOf(id)]));
}

function outdatedBy(newest: NewestBackup): readonly string[] {
  const { branches, dag, generations, payload } = newest;
  const marks = payload.sectionOrEmpty(removedSeedsSection).live;
  if (marks.length === 0) {
    return [];
  }
  const replaced = replacedBy(newest);
  // A removal that was itself replaced by a later one is no longer there to be compared with.
  const unaware = new Set(
    branches
      .filter((branch) => marks.some(({ id }) => !removedWalletsOf(branch.payload).has(id)))
      .flatMap(({ header: { generationId } }) => [generationId, ...dag.ancestorsOf(generationId)]),
  );
  // Of these it is known. Were they deleted on a guess, other devices would not find their own backup in the history.
  const read = new Set(branches.map((branch) => branch.header.generationId));
  const mayHold = (id: string) =>
    unaware.has(id) || (!read.has(id) && marks.some(({ version }) => !knowsRemoval(id, version, dag)));
  return generations.map(({ stableId }) => stableId).filter((id) => replaced.has(id) && mayHold(id));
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
