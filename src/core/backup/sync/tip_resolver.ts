/*
 * Walks the history of backups from its tips towards their parents, and keeps the first generation
 * on each line that opens. What can't be opened is noted as unreadable, and the walk goes on to
 * its parents. New verdicts go to the index together once the walk is over, and the result leaves
 * out a generation that another result already descends from.
 */
import { newestFirst } from '../format/generation/newest_first';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import { BranchResolution, type ResolvedBranch, type UnreadableGeneration } from './branch_resolution';
import type { GenerationIndex } from './generation_index';
import { isSound } from './generation_verdict';
import type { IndexedGeneration } from './indexed_generation';
import { judgeGeneration, mismatch, newlyJudged } from './judge_generation';
import type { RemoteSnapshot } from './remote_snapshot';

interface TipResolverParts {
  readonly store: BackupGenerationStore;
  readonly index: GenerationIndex;
  /** This app's. Infinity for those who only read. */
  readonly writerBuild: number;
}

/** Finds the newest readable generation of each branch: from each tip back until one opens. */
export class TipResolver {
  readonly #parts: TipResolverParts;

  constructor(parts: TipResolverParts) {
    this.#parts = parts;
  }

  /** Throws while a generation that may be the newest one has not come as it was uploaded. */
  async resolve(snapshot: RemoteSnapshot): Promise<BranchResolution> {
    const { index, store, writerBuild } = this.#parts;
    const { dag, entries } = snapshot;
    const [pending] = snapshot.pendingDownloads;
    // Going on without it could let an older backup pass for the newest.
    if (pending) {
      throw mismatch(pending.generationId, pending.detail ?? 'will retry');
    }
    const reasons = snapshot.unsupported.map(
      ({ detail }) => `a backup written by a newer app version exists (${detail ?? 'newer format'})`,
    );
    const unreadable = unplacedIn(snapshot);
    const resolved = new Map<string, ResolvedBranch>();
    const judged: IndexedGeneration[] = [];
    const tips = new Set(dag.tips.map(({ generationId }) => generationId));
    // Those already reported as unreadable count as visited, so the walk doesn't list them twice.
    const visited = new Set(unreadable.map(({ generationId }) => generationId));
    const left = [...tips];
    for (let id = left.pop(); id !== undefined; id = left.pop()) {
      const entry = entries.get(id);
      if (!entry || visited.has(id)) {
        continue;
      }
      visited.add(id);
      const needed = entry.header?.minWriterBuild ?? 0;
      // Such a generation is still judged and can still become a branch: this just adds a reason
      // for a newer app. With Infinity as the build, no requirement is too high.
      if (isSound(entry.verdict) && needed > writerBuild) {
        reasons.push(`generation requires writer build >= ${needed}, this app is build ${writerBuild}`);
      }
      const found = await judgeGeneration(entry, { snapshot, store, index });
      const news = newlyJudged(entry, found);
      if (news) {
        judged.push(news);
      }
      if (found.verdict === 'verified') {
        resolved.set(id, found);
        // Its parents are not queued from here, though another line may still reach them.
        continue;
      }
      const { detail, verdict } = found;
      if (verdict === 'blocked' || verdict === 'unsupported') {
        reasons.push(`a backup needs a newer app version (${detail})`);
      }
      unreadable.push({ generationId: id, verdict, detail, isTip: tips.has(id) });
      left.push(...(entry.header?.parentIds ?? []));
    }
    // A throw during the walk skips this, so the verdicts gathered until then are not stored here.
    if (judged.length > 0) {
      await index.putAll(judged);
    }
    // Say tips C and D both continue A. When D opens and C doesn't, the walk goes back from C and
    // resolves A too. A is an ancestor of D, so it is dropped below and D alone remains.
    const succeeded = new Set([...resolved.keys()].flatMap((id) => [...dag.ancestorsOf(id)]));
    return new BranchResolution({
      branches: [...resolved.values()]
        .filter(({ header }) => !succeeded.has(header.generationId))
        .sort((a, b) => newestFirst(a.header, b.header)),
      needsNewerApp: reasons[0] ?? null,
      unreadable,
    });
  }
}

/** Those of which nothing can be read, not even what they succeed. */
function unplacedIn({
  dag,
  entries,
  generationRefs,
  headerless,
  unsupported,
}: RemoteSnapshot): UnreadableGeneration[] {
  const unplaced = [...unsupported.filter(({ header }) => !header), ...headerless].map(
    ({ detail, generationId, verdict }) => ({
      generationId,
      verdict,
      detail: detail ?? (verdict === 'unsupported' ? 'newer format' : 'undecodable'),
    }),
  );
  const absent = [...generationRefs.keys()]
    .filter((id) => !entries.has(id))
    .map(
      (generationId) => ({ generationId, verdict: 'unfetched', detail: 'not whole yet, or gone' }) as const,
    );
  // An id in `missingParents` has a successor, so it isn't a tip.
  return [...unplaced, ...absent].map((generation) => ({
    ...generation,
    isTip: !dag.missingParents.has(generation.generationId),
  }));
}
