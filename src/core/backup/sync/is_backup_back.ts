import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { wipeKeysets } from '../format/wipe_keysets';
import type { CloudBackupTools } from './cloud_backup_parts';
import { requireSameAccount } from './read_account';

/**
 * Whether an account that seemed to be emptied holds the same backup after all. A cloud may deliver the deletions of another
 * device before what took their place. A backup that somebody has begun anew is another one: the user decides.
 */
export async function isBackupBack(
  tools: Pick<CloudBackupTools, 'catalog' | 'states' | 'store'>,
): Promise<boolean> {
  try {
    await requireSameAccount(tools);
    const { lastVerifiedGenerationId, lastVerifiedLamport } = await tools.states.read();
    const { dag, generationRefs, keysets } = await tools.catalog.snapshot();
    wipeKeysets(keysets);
    const goesOn = dag.missingParents.size > 0 && dag.hasNewerThan(lastVerifiedLamport);
    return goesOn || generationRefs.has(lastVerifiedGenerationId ?? '');
  } catch (error) {
    AppLogger.d(`CloudBackup: still paused (${errorType(error)}).`);
    return false;
  }
}
