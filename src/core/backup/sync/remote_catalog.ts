import type { BackupKeysetStore } from '../seeds/backup_keyset_store';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import { adoptKeysets } from './adopt_keysets';
import type { DoomedObjects } from './doomed_objects';
import { type DownloadProgress, downloadGenerations } from './download_generations';
import type { GenerationIndex } from './generation_index';
import type { IndexedGeneration } from './indexed_generation';
import { RemoteSnapshot } from './remote_snapshot';

interface RemoteCatalogParts {
  readonly store: BackupGenerationStore;
  readonly keysets: BackupKeysetStore;
  readonly index: GenerationIndex;
  /** For syncs. Null: nothing is ever deleted. */
  readonly doomed: Pick<DoomedObjects, 'sweep'> | null;
}

/** Reads the account: what is new is downloaded, and its keysets are taken over. */
export class RemoteCatalog {
  readonly #parts: RemoteCatalogParts;

  constructor(parts: RemoteCatalogParts) {
    this.#parts = parts;
  }

  /** Throws when the account can't be read as a whole. A damaged object in it is none of these cases. */
  async snapshot({
    onProgress = () => {},
  }: {
    readonly onProgress?: DownloadProgress;
  } = {}): Promise<RemoteSnapshot> {
    const { index, keysets, store } = this.#parts;
    const { generationRefs, keysetRefs } = await this.#list();
    const { adopted, unreadable } = await adoptKeysets(keysetRefs.keys(), { keysets, store });
    const heldKeysets = await keysets.readAll();

    await index.retainOnly(new Map([...generationRefs].map(([id, { digest }]) => [id, digest])));
    const known = new Map<string, IndexedGeneration>();
    for (const [id, { digest, sizeBytes }] of generationRefs) {
      const entry = await index.getIfDigest(id, digest);
      // The cloud's program, or a crash, may have cut what was whole once. Neither always says how long it is.
      const isCut = entry && sizeBytes > 0 && entry.sizeBytes > 0 && sizeBytes !== entry.sizeBytes;
      if (entry && !isCut) {
        known.set(id, entry);
      }
    }
    const wanted = [...generationRefs.values()].filter(({ stableId }) => !known.has(stableId));
    const downloaded = await downloadGenerations(wanted, { store, index, onProgress });
    return new RemoteSnapshot({
      generationRefs,
      keysetRefs,
      entries: new Map(
        [...generationRefs.keys()].flatMap((id) => {
          const entry = known.get(id) ?? downloaded.entries.get(id);
          return entry ? [[id, entry] as const] : [];
        }),
      ),
      keysets: heldKeysets,
      unreadableKeysets: unreadable,
      adoptedKeysets: adopted,
      downloadedBytes: downloaded.bytes,
    });
  }

  async #list() {
    const { doomed, store } = this.#parts;
    const listing = {
      generations: await store.listAll('generation'),
      keysets: await store.listAll('keyset'),
    };
    const { generations, keysets } = (await doomed?.sweep(listing)) ?? listing;
    return { generationRefs: byId(generations), keysetRefs: byId(keysets) };
  }
}

function byId(refs: readonly RemoteObjectRef[]): ReadonlyMap<string, RemoteObjectRef> {
  return new Map(refs.map((ref) => [ref.stableId, ref]));
}
