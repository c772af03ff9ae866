import type { Turns } from '#/toolkit/turns';
import { GenerationOpener } from '../format/generation_opener';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import { fetchGeneration } from './fetch_generation';
import type { GenerationIndex } from './generation_index';
import { IndexedGeneration } from './indexed_generation';

interface ReadGeneration {
  readonly entry: IndexedGeneration;
  /** Empty when they are worth nothing. */
  readonly bytes: Uint8Array;
}

interface Account {
  readonly store: BackupGenerationStore;
  readonly index: GenerationIndex;
  /** One at a time: four that take turns on the page's thread would let it draw only after all four. */
  readonly decoding: Turns;
}

/** Fetches a listed generation and looks at what can be read without a keyset. Null: it is gone by now. */
export async function readGeneration(
  { digest, serverModifiedAtMs, sizeBytes, stableId: generationId }: RemoteObjectRef,
  { decoding, index, store }: Account,
): Promise<ReadGeneration | null> {
  const listed = { generationId, digest: digest ?? '', sizeBytes, serverModifiedAtMs };
  const fetched = await fetchGeneration(generationId, { store, index });
  if (fetched.verdict === 'vanished') {
    return null;
  }
  if (fetched.verdict !== 'fetched') {
    const { detail, verdict } = fetched;
    return { entry: new IndexedGeneration({ ...listed, verdict, detail }), bytes: new Uint8Array() };
  }
  const { bytes } = fetched;
  const found = await decoding.take(() => GenerationOpener.decode({ bytes, digest, id: generationId }));
  const entry =
    found.verdict === 'decoded'
      ? { digest: found.digest, verdict: found.verdict, header: found.sealed.header }
      : { verdict: found.verdict, header: found.header, detail: found.detail };
  return { entry: new IndexedGeneration({ ...listed, ...entry }), bytes };
}
