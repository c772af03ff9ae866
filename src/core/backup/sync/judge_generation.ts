/*
 * Turns an index entry into an opened payload, or into the reason why there is none.
 * `judgeGeneration` first settles by the stored verdict whether a try makes sense, then takes the
 * bytes from the snapshot or fetches them, and opens them with the snapshot's keysets.
 * `newlyJudged` makes the entry to keep out of that result, but doesn't store it itself.
 */
import { AppLogger } from '../../utils/logger';
import type { BackupPayload } from '../format/backup_payload';
import type { GenerationHeader } from '../format/generation/generation_header';
import { GenerationOpener } from '../format/generation_opener';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { fetchGeneration } from './fetch_generation';
import type { GenerationIndex } from './generation_index';
import type { GenerationVerdict } from './generation_verdict';
import type { IndexedGeneration } from './indexed_generation';
import type { RemoteSnapshot } from './remote_snapshot';

interface ReadableGeneration {
  readonly verdict: 'verified';
  readonly header: GenerationHeader;
  readonly payload: BackupPayload;
}

interface UnusableGeneration {
  readonly verdict: Exclude<GenerationVerdict, 'verified'>;
  readonly detail: string;
  /** Whether it was found out now, and stays true. */
  readonly isNews: boolean;
}

interface Account {
  readonly store: BackupGenerationStore;
  readonly index: GenerationIndex;
  readonly snapshot: RemoteSnapshot;
}

/** Opens a generation, unless it is known that this can't succeed. Throws when a later try may. */
export async function judgeGeneration(
  entry: IndexedGeneration,
  { index, snapshot, store }: Account,
): Promise<ReadableGeneration | UnusableGeneration> {
  const { detail, generationId: id, verdict } = entry;
  // Has to come before the next check: `mayOpen` is false for 'unfetched', so the entry would be
  // returned as unusable for good instead of being tried again.
  if (verdict === 'unfetched') {
    throw mismatch(id, detail ?? 'will retry');
  }
  // A 'verified' entry is opened again, because the index holds no payload. 'corrupt',
  // 'unsupported' and 'blocked' end here without a download, and `isNews: false` keeps
  // `newlyJudged` from making an entry that says the same.
  if (verdict !== 'verified' && !mayOpen(entry, snapshot)) {
    return { verdict, detail: detail ?? verdict, isNews: false };
  }
  const bytes = snapshot.downloadedBytes.get(id);
  const fetched = bytes
    ? ({ verdict: 'fetched', bytes } as const)
    : await fetchGeneration(id, { store, index });
  switch (fetched.verdict) {
    case 'vanished':
      // That the bytes are gone says nothing about what they held, so this is no news and the
      // entry keeps the verdict it had.
      return { verdict: 'corrupt', detail: 'vanished between listing and fetch', isNews: false };
    case 'unfetched':
      throw mismatch(id, `attempt ${fetched.downloads}`);
    case 'corrupt':
      return { verdict: 'corrupt', detail: fetched.detail, isNews: true };
    case 'fetched': {
      const digest = snapshot.generationRefs.get(id)?.digest ?? null;
      const outcome = await GenerationOpener.open({ bytes: fetched.bytes, digest, id }, snapshot.keysets);
      if (outcome.verdict === 'verified') {
        return outcome;
      }
      // An entry that was 'verified' before can end here too. `newlyJudged` then replaces its
      // verdict.
      AppLogger.w(`CloudBackup: generation ${id} unreadable (${outcome.verdict}: ${outcome.detail})`);
      return { verdict: outcome.verdict, detail: outcome.detail, isNews: true };
    }
  }
}

/** The entry with what was found out about it now and stays true. Null: nothing. */
export function newlyJudged(
  entry: IndexedGeneration,
  found: ReadableGeneration | UnusableGeneration,
): IndexedGeneration | null {
  if (found.verdict === 'verified') {
    return entry.verdict === 'verified' ? null : entry.withVerdict('verified');
  }
  return found.isNews ? entry.withVerdict(found.verdict, found.detail) : null;
}

/** The newest state of the backup may lie in it. */
export function mismatch(generationId: string, detail: string): CloudStoreException {
  return new CloudStoreException(
    'corrupt',
    `download of ${generationId} did not match its digest (${detail})`,
  );
}

/**
 * 'missingKeyset' is worth another try once the snapshot has the keyset that the header names.
 * Without a header the comparison is with undefined, which no keyset id equals.
 */
function mayOpen({ header, verdict }: IndexedGeneration, { keysets }: RemoteSnapshot): boolean {
  return (
    verdict === 'decoded' ||
    (verdict === 'missingKeyset' && keysets.some(({ keysetId }) => keysetId === header?.keysetId))
  );
}
