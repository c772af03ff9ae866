/*
 * Reads the listed generations with up to four workers that draw from one shared iterator. Each
 * result goes into maps that the workers share: the entries, and the bytes of those that no
 * generation read so far names as a parent. After the first failure the workers finish what they
 * have in hand and stop. What was judged by then is put into the index before the failure is
 * thrown, so that a later attempt need not lose it.
 */
import { Turns } from '#/toolkit/turns';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import type { GenerationIndex } from './generation_index';
import type { IndexedGeneration } from './indexed_generation';
import { readGeneration } from './read_generation';

/** How many are through, and how many there are. */
export type DownloadProgress = (done: number, total: number) => void;

interface Download {
  readonly store: BackupGenerationStore;
  readonly index: GenerationIndex;
  readonly onProgress: DownloadProgress;
}

interface DownloadedGenerations {
  readonly entries: ReadonlyMap<string, IndexedGeneration>;
  /** Only of those that none of the others succeeds: all together may be more than fits into memory. */
  readonly bytes: ReadonlyMap<string, Uint8Array>;
}

const downloadsAtOnce = 4;

/**
 * Fetches and judges generations. Those that are gone by now are left out. Throws what keeps the account from being
 * read; what came before that is in the index.
 */
export async function downloadGenerations(
  refs: readonly RemoteObjectRef[],
  { index, onProgress, store }: Download,
): Promise<DownloadedGenerations> {
  const entries = new Map<string, IndexedGeneration>();
  const tipBytes = new Map<string, Uint8Array>();
  if (refs.length === 0) {
    return { entries, bytes: tipBytes };
  }
  const startedAt = performance.now();
  const account = { store, index, decoding: new Turns() };
  const succeeded = new Set<string>();
  const failures: unknown[] = [];
  // One iterator for all workers, so no ref is read twice. A worker that returns early doesn't end
  // it for the others, as array iterators have no `return` method; a generator would be closed.
  const left = refs.values();
  let done = 0;
  let size = 0;

  async function read(ref: RemoteObjectRef): Promise<void> {
    const found = await readGeneration(ref, account);
    if (!found) {
      return;
    }
    const { bytes, entry } = found;
    size += bytes.length;
    entries.set(ref.stableId, entry);
    // Parents may arrive before or after their successors. If A comes first and then B, which
    // names A, A's bytes are dropped here; if B comes first, `succeeded` keeps A's bytes from
    // being stored later.
    for (const parent of entry.header?.parentIds ?? []) {
      succeeded.add(parent);
      tipBytes.delete(parent);
    }
    if (entry.verdict === 'decoded' && !succeeded.has(ref.stableId)) {
      tipBytes.set(ref.stableId, bytes);
    }
  }

  async function work(): Promise<void> {
    for (const ref of left) {
      try {
        await read(ref);
      } catch (error) {
        // Collected instead of thrown: `Promise.all` would reject at once, and `keep` would run
        // while other workers were still adding entries.
        failures.push(error);
      }
      // Counts those that have vanished or failed too, so the progress reaches the total whenever
      // no failure stops the work.
      done += 1;
      onProgress(done, refs.length);
      if (failures.length > 0) {
        return;
      }
    }
  }

  onProgress(0, refs.length);
  await Promise.all(Array.from({ length: Math.min(downloadsAtOnce, refs.length) }, work));
  const took = Math.round(performance.now() - startedAt);
  AppLogger.i(`CloudBackup: fetched ${done} of ${refs.length} generation(s), ${size} bytes, in ${took} ms.`);
  await keep(entries, index, failures.length > 0);
  if (failures.length > 0) {
    throw failures[0];
  }
  return { entries, bytes: tipBytes };
}

async function keep(
  entries: ReadonlyMap<string, IndexedGeneration>,
  index: GenerationIndex,
  hasFailed: boolean,
): Promise<void> {
  // `unfetched` is no final verdict: it stands for fewer than three wrong downloads in a row, and
  // a further one may still succeed.
  const judged = [...entries.values()].filter(({ verdict }) => verdict !== 'unfetched');
  if (judged.length === 0) {
    return;
  }
  try {
    await index.putAll(judged);
  } catch (error) {
    // The download failure came first and is thrown by the caller afterwards; an error thrown here
    // would hide it.
    if (!hasFailed) {
      throw error;
    }
    AppLogger.w(`CloudBackup: could not keep the generations read so far (${errorType(error)}).`);
  }
}
