import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { GenerationHeader } from '../format/generation/generation_header';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import type { BackupGenerationStore } from '../transport/backup_generation_store';

/** Says where the newest backup is, for accounts that have a place for it. Nobody relies on it. */
export async function writeHeadHint(
  store: BackupGenerationStore,
  { generationId, lamport }: Pick<GenerationHeader, 'generationId' | 'lamport'>,
): Promise<void> {
  if (!store.supportsHeadHint) {
    return;
  }
  try {
    const known = await store.readHeadHint();
    await store.writeHeadHint(canonicalJsonBytes({ generationId, lamport }), known?.tag ?? null);
  } catch (error) {
    AppLogger.d(`CloudBackup: head hint not written (${errorType(error)}).`);
  }
}
