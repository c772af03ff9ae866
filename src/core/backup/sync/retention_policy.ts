import { type GenerationDag, newestFirst } from './generation_dag';
import type { IndexedGeneration } from './indexed_generation';

const keepVerified = 3;
const keepYoungerThanMs = 30 * 24 * 60 * 60 * 1000;

interface RetentionDecision {
  readonly delete: ReadonlySet<string>;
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
    const all = [...entries.values()];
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
    const old = all.filter((entry) => !kept.has(entry.generationId) && isOld(entry) && isSpare(entry));
    return { delete: new Set(old.map(({ generationId }) => generationId)), reason: null };
  },
};

function skipped(reason: string): RetentionDecision {
  return { delete: new Set(), reason };
}
