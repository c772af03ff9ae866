/*
 * Adopts a generation that another device made. Seed coverage, decoys and removals are first
 * brought in line with its payload, then its records go into the local stores, and only after that
 * does the sync state name it as verified. The removals are finished last, when the state already
 * points at the new generation.
 */
import { AppLogger } from '../../utils/logger';
import { seedsSection } from '../format/sections/seeds_section';
import { applyLocally } from './apply_locally';
import type { ResolvedBranch } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import { verifiedAs } from './cloud_backup_sync_state';
import { decoysIn } from './decoy_seeds';
import { finishRemovals } from './finish_removals';
import { followRemovals } from './follow_removals';
import type { LocalState } from './local_state';
import type { RemoteSnapshot } from './remote_snapshot';

interface NewerBackup {
  readonly branch: ResolvedBranch;
  readonly snapshot: RemoteSnapshot;
  readonly local: LocalState;
}

/** Brings this device to where another one has brought the backup. */
export async function takeOverGeneration(
  tools: CloudBackupTools,
  { branch, local, snapshot }: NewerBackup,
): Promise<void> {
  const { clock, coverage, decoys, states } = tools;
  const { header, payload } = branch;
  const { generationId } = header;
  const held = payload.sectionOrEmpty(seedsSection).live.map(({ id }) => id);
  await coverage.markPublished(held, generationId, clock.now());
  await decoys?.sawBackup(decoysIn(payload));
  await followRemovals(tools, payload, generationId);
  const { digests, records } = await applyLocally(tools, { payload, generationId, local });
  const nowMs = clock.now();
  // Written only once `applyLocally` has resolved. If that throws, the state keeps its earlier
  // digests and generation count, and nothing records this generation as taken over.
  await states.update((state) =>
    state.copyWith({
      ...verifiedAs(header, nowMs),
      sectionDigests: digests,
      remoteGenerationCount: snapshot.generationRefs.size,
    }),
  );
  await finishRemovals(tools, {
    header,
    payload,
    branches: [],
    dag: snapshot.dag,
    generations: [...snapshot.generationRefs.values()],
  });
  AppLogger.i(`CloudBackup: adopted ${generationId} from another device (${records} record(s) applied).`);
}
