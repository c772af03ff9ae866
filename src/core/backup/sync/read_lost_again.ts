import { AppLogger } from '../../utils/logger';
import { removedWalletsOf } from '../format/removed_wallets';
import { seedsSection } from '../format/sections/seeds_section';
import type { SeedCoverage } from '../seeds/seed_coverage';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import type { ResolvedBranch } from './branch_resolution';
import { captureMissing } from './capture_missing';
import type { CloudBackupTools } from './cloud_backup_parts';
import type { SyncTrigger } from './sync_trigger';

/**
 * Reads the phrases again that were in the backup and are no longer: another device may have gone on without having read
 * all of it, or the cloud lost files. True when there are any for the next generation.
 */
export async function readLostAgain(
  tools: CloudBackupTools,
  branches: readonly ResolvedBranch[],
  trigger: SyncTrigger,
): Promise<boolean> {
  const { clock, coverage } = tools;
  const lost = await walletsMissingIn(branches, coverage);
  if (lost.length === 0) {
    return false;
  }
  AppLogger.w(`CloudBackup: ${lost.length} local wallet(s) missing in the backup; they are read again.`);
  for (const wallet of lost) {
    await coverage.put(wallet.copyWith({ state: 'notCaptured', updatedAtMs: clock.now() }));
  }
  await captureMissing(tools, trigger);
  const keys = new Set(lost.map(({ key }) => key));
  return (await coverage.all()).some(({ key, state }) => keys.has(key) && state === 'captured');
}

/** The wallets of this device that count as backed up, and whose phrases aren't there. */
export async function walletsMissingIn(
  branches: readonly ResolvedBranch[],
  coverage: Pick<SeedCoverageStore, 'all'>,
): Promise<readonly SeedCoverage[]> {
  const known = new Set(
    branches.flatMap(({ payload }) => [
      ...payload.sectionOrEmpty(seedsSection).records.keys(),
      ...removedWalletsOf(payload),
    ]),
  );
  return (await coverage.all()).filter(
    ({ fingerprint, state }) => state === 'published' && fingerprint !== null && !known.has(fingerprint),
  );
}
