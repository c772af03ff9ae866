import type { BackupGenerationStore } from '../transport/backup_generation_store';
import { CloudStoreException } from '../transport/cloud_store_exception';
import type { GenerationIndex } from './generation_index';

/** After so many downloads in a row with wrong bytes the stored ones are wrong. */
const downloadsBeforeCorrupt = 3;

type FetchedGeneration =
  | { readonly verdict: 'fetched'; readonly bytes: Uint8Array }
  /** Deleted since it was listed, or not whole yet. */
  | { readonly verdict: 'vanished' }
  /** Other bytes came than were uploaded. */
  | { readonly verdict: 'unfetched' | 'corrupt'; readonly detail: string; readonly downloads: number };

/** Keeps count of downloads with wrong bytes. Throws what keeps the account from being read. */
export async function fetchGeneration(
  generationId: string,
  { index, store }: { readonly store: BackupGenerationStore; readonly index: GenerationIndex },
): Promise<FetchedGeneration> {
  let bytes: Uint8Array;
  try {
    ({ bytes } = await store.fetchByStableId('generation', generationId));
  } catch (error) {
    const kind = error instanceof CloudStoreException ? error.kind : null;
    if (kind === 'notFound') {
      return { verdict: 'vanished' };
    }
    if (kind !== 'corrupt') {
      throw error;
    }
    const downloads = await index.noteDownloadFailure(generationId);
    return downloads < downloadsBeforeCorrupt
      ? {
          verdict: 'unfetched',
          detail: `download did not match its digest (attempt ${downloads})`,
          downloads,
        }
      : {
          verdict: 'corrupt',
          detail: `stored bytes do not match their digest (${downloads} downloads)`,
          downloads,
        };
  }
  await index.clearDownloadFailures(generationId);
  return { verdict: 'fetched', bytes };
}
