import type { GenerationHeader } from '../format/generation/generation_header';
import { newestFirst } from '../format/generation/newest_first';

/** The history of an account's backups: which generation succeeds which. */
export class GenerationDag {
  readonly byId: ReadonlyMap<string, GenerationHeader>;
  /** Those that none succeeds, the newest first. */
  readonly tips: readonly GenerationHeader[];
  /** Named by a successor, but not here. */
  readonly missingParents: ReadonlySet<string>;

  constructor(headers: Iterable<GenerationHeader>) {
    this.byId = new Map([...headers].map((header) => [header.generationId, header]));
    const parents = new Set([...this.byId.values()].flatMap(({ parentIds }) => parentIds));
    this.tips = this.all.filter(({ generationId }) => !parents.has(generationId)).sort(newestFirst);
    this.missingParents = new Set([...parents].filter((id) => !this.byId.has(id)));
  }

  get all(): readonly GenerationHeader[] {
    return [...this.byId.values()];
  }

  /** For the next generation: higher than all. */
  get nextLamport(): number {
    return this.lamportAfter();
  }

  /** The same, when some are known that may not be listed now. */
  lamportAfter(...known: readonly (number | null)[]): number {
    return (
      Math.max(0, ...known.map((lamport) => lamport ?? 0), ...this.all.map(({ lamport }) => lamport)) + 1
    );
  }

  hasNewerThan(known: number | null): boolean {
    return this.nextLamport > (known ?? 0) + 1;
  }

  /** Whether one of these backups is the generation, or builds upon it. */
  isIn(generationId: string, backups: readonly { readonly header: GenerationHeader }[]): boolean {
    return backups.some(
      ({ header }) =>
        header.generationId === generationId || this.ancestorsOf(header.generationId).has(generationId),
    );
  }

  /** All that the generation builds upon, also those that are missing here. */
  ancestorsOf(generationId: string): ReadonlySet<string> {
    const ancestors = new Set<string>();
    const left = [...(this.byId.get(generationId)?.parentIds ?? [])];
    for (let id = left.pop(); id !== undefined; id = left.pop()) {
      if (!ancestors.has(id)) {
        ancestors.add(id);
        left.push(...(this.byId.get(id)?.parentIds ?? []));
      }
    }
    return ancestors;
  }
}
