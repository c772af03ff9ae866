import type { GenerationHeader } from '../format/generation/generation_header';
import type { BranchResolution } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { RemoteSnapshot } from './remote_snapshot';

interface Account {
  /** The pseudonym of this device. */
  readonly device: string;
  readonly resolution: BranchResolution;
  readonly snapshot: RemoteSnapshot;
}

/**
 * What this device has put into the account, and a cloud's program or a crash has cut since. The next backup has all of it
 * again and takes its place in the history: without one it would look like the newest backup for ever. None while a phrase
 * that it held can't be read again.
 */
export async function cutOffGenerations(
  { coverage, index }: Pick<CloudBackupTools, 'coverage' | 'index'>,
  { device, resolution, snapshot }: Account,
): Promise<readonly GenerationHeader[]> {
  const lost = resolution.unreadableTips.filter(({ verdict }) => verdict === 'unfetched');
  const isHeld = (await coverage.all()).every(
    ({ fingerprint, state }) => fingerprint === null || ['published', 'captured', 'skipped'].includes(state),
  );
  if (lost.length === 0 || !isHeld) {
    return [];
  }
  const known = await Promise.all(
    lost.map(({ generationId: id }) =>
      index.getIfDigest(id, snapshot.generationRefs.get(id)?.digest ?? null),
    ),
  );
  return known.flatMap((entry) => (entry?.header?.devicePseudonym === device ? entry.header : []));
}
