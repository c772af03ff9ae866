import { newestFirst } from '../format/generation/newest_first';
import type { GenerationDag } from './generation_dag';
import type { IndexedGeneration } from './indexed_generation';

const keepVerified = 3;
const keepYoungerThanMs = 30 * 24 * 60 * 60 * 1000;

interface RetentionDecision {
  readonly delete: ReadonlySet<string>;
  /** Old ones that this device has not opened yet, the oldest first. They keep it from deleting more. */
  readonly unread: ReadonlySet<string>;
  /** Why nothing may be deleted now. */
  readonly reason: string | null;
}

interface RetentionInput {
  readonly dag: GenerationDag;
  readonly entries: ReadonlyMap<string, IndexedGeneration>;
  readonly nowMs: number;
  /** The generation that this device has just published and read back. */
  readonly publishedId: string;
}

/** Which old generations the account no longer needs. When in doubt they stay. */
export const RetentionPolicy = {
  decide({ dag, entries, nowMs, publishedId }: RetentionInput): RetentionDecision {
    // The oldest first: wherever a deletion breaks off, no gap is left in the history.
    const all = [...entries.values()].sort((a, b) => (a.header?.lamport ?? 0) - (b.header?.lamport ?? 0));
    const tips = dag.tips.filter(({ generationId }) => entries.get(generationId)?.verdict !== 'corrupt');
    if (all.some(({ verdict }) => verdict === 'unsupported')) {
      return skipped('a newer-format generation exists');
    }
    if (tips.length !== 1) {
      return skipped(`fork: ${tips.length} readable tips`);
    }
    if (tips[0]?.generationId !== publishedId) {
      return skipped('the tip is not the generation just verified');
    }
    if (entries.get(publishedId)?.verdict !== 'verified') {
      return skipped('tip not verified');
    }

    const verified = all
      .filter(({ verdict }) => verdict === 'verified')
      .flatMap(({ header }) => header ?? [])
      .sort(newestFirst)
      .map(({ generationId }) => generationId);
    const kept = new Set([publishedId, ...verified.slice(0, keepVerified)]);
    const ancestors = dag.ancestorsOf(publishedId);
    const isOld = ({ header, serverModifiedAtMs }: IndexedGeneration) => {
      const writtenAtMs = serverModifiedAtMs ?? header?.createdAtMs ?? null;
      return writtenAtMs !== null && writtenAtMs <= nowMs - keepYoungerThanMs;
    };
    const isSpare = ({ generationId, verdict }: IndexedGeneration) =>
      verdict === 'corrupt'
        ? verified.length >= keepVerified
        : verdict === 'verified' && ancestors.has(generationId);
    const unopened = all.filter(
      ({ generationId, verdict }) =>
        verdict !== 'verified' && verdict !== 'corrupt' && ancestors.has(generationId),
    );
    // Without what succeeds it, a generation that stays would look like a fork, and be merged once more.
    const succeedsUnopened = ({ generationId }: IndexedGeneration) => {
      const replaced = dag.ancestorsOf(generationId);
      return unopened.some((entry) => replaced.has(entry.generationId));
    };
    const old = all.filter(
      (entry) => !kept.has(entry.generationId) && isOld(entry) && isSpare(entry) && !succeedsUnopened(entry),
    );
    const unread = unopened.filter((entry) => entry.verdict === 'decoded' && isOld(entry));
    return { delete: idsOf(old), unread: idsOf(unread), reason: null };
  },
};

function skipped(reason: string): RetentionDecision {
  return { delete: new Set(), unread: new Set(), reason };
}

function idsOf(entries: readonly IndexedGeneration[]): ReadonlySet<string> {
  return new Set(entries.map(({ generationId }) => generationId));
}
