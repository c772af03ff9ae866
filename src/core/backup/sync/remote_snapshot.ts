import { Value } from '#/toolkit/value';
import type { AccountKeyset } from '../format/account_keyset';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import { GenerationDag } from './generation_dag';
import type { IndexedGeneration } from './indexed_generation';

interface RemoteSnapshotFields {
  /** All that are listed, by their ids. */
  readonly generationRefs: ReadonlyMap<string, RemoteObjectRef>;
  readonly keysetRefs: ReadonlyMap<string, RemoteObjectRef>;
  /** Of each listed generation, but for those that could not be found any more. */
  readonly entries: ReadonlyMap<string, IndexedGeneration>;
  /** All that this device holds, the current one first. */
  readonly keysets: readonly AccountKeyset[];
  /** Ids of listed keysets that this device can't read, or not yet. */
  readonly unreadableKeysets: readonly string[];
  /** Ids of those that it had not known before. */
  readonly adoptedKeysets: readonly string[];
  /** Of tips that came just now: whoever opens them needs them again. */
  readonly downloadedBytes: ReadonlyMap<string, Uint8Array>;
}

/** What the account holds at one moment. */
export class RemoteSnapshot extends Value<RemoteSnapshotFields & { readonly dag: GenerationDag }> {
  constructor(fields: RemoteSnapshotFields) {
    const headers = [...fields.entries.values()].flatMap(({ header }) => header ?? []);
    super({ ...fields, dag: new GenerationDag(headers) });
  }

  get isEmpty(): boolean {
    return this.generationRefs.size === 0;
  }

  /** They have no known place in the history. */
  get headerless(): IndexedGeneration[] {
    return this.#entriesWhere(
      ({ header, verdict }) => !header && verdict !== 'unsupported' && verdict !== 'unfetched',
    );
  }

  get unsupported(): IndexedGeneration[] {
    return this.#entriesWhere(({ verdict }) => verdict === 'unsupported');
  }

  get hasUnsupported(): boolean {
    return this.unsupported.length > 0;
  }

  /** Downloads that failed and may hold the newest state: no other generation is known to succeed them. */
  get pendingDownloads(): IndexedGeneration[] {
    return this.#entriesWhere(
      ({ generationId, verdict }) => verdict === 'unfetched' && !this.dag.missingParents.has(generationId),
    );
  }

  /** Others build upon them, but the account lists them no more, or not yet. */
  get trulyMissingParents(): string[] {
    return [...this.dag.missingParents].filter((id) => !this.entries.has(id));
  }

  override toString(): string {
    const newer = this.hasUnsupported ? `, ${this.unsupported.length} unsupported` : '';
    const counts = `${this.generationRefs.size} generations, ${this.keysetRefs.size} keysets`;
    return `RemoteSnapshot(${counts}, ${this.dag.tips.length} tips${newer})`;
  }

  #entriesWhere(test: (entry: IndexedGeneration) => boolean): IndexedGeneration[] {
    return [...this.entries.values()].filter(test);
  }
}
