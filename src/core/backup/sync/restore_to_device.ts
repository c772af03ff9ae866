/*
 * Looks up one wallet's record in the account's backup, has the caller's recreate function make
 * the wallet, and then syncs. Backup state is touched only once the wallet is on the device: its
 * coverage is set to published, the state is marked dirty, and runSync goes last so that it sees
 * both.
 */
import { AppLogger } from '../../utils/logger';
import { BackupPayload } from '../format/backup_payload';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import {
  WalletAlreadyHere,
  type WalletRecreation,
  WalletRecreationBlocked,
  WalletRecreationFailed,
} from '../restore/wallet_recreation';
import { SeedCoverage } from '../seeds/seed_coverage';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { RestoreToDeviceOutcome } from './account_outcomes';
import type { ResolvedBranch } from './branch_resolution';
import type { CloudBackupTools } from './cloud_backup_parts';
import { readAccount, requireBackupOn, requireSameAccount } from './read_account';
import { runSync } from './run_sync';

/** Makes a wallet of the backup on this device, which has the backup on. */
export async function restoreToDevice(
  tools: CloudBackupTools,
  fingerprint: string,
  recreate: (record: SeedRecord) => Promise<WalletRecreation>,
): Promise<RestoreToDeviceOutcome> {
  const { clock, coverage, registry, states } = tools;
  await requireBackupOn(tools);
  await requireSameAccount(tools);
  const { branches } = (await readAccount(tools)).resolution;
  const record = await findSeed(branches, fingerprint);
  if (!record) {
    throw new CloudStoreException('notFound', 'the backup has no restorable record of this wallet');
  }
  AppLogger.i(`CloudBackup: restoring a ${record.coin} wallet to this device.`);
  const recreation = await recreate(record);
  if (recreation instanceof WalletRecreationBlocked || recreation instanceof WalletRecreationFailed) {
    const how = recreation instanceof WalletRecreationBlocked ? 'blocked' : 'failed';
    AppLogger.w(`CloudBackup: restore to this device ${how} — ${recreation.message}`);
    // Nothing was stored yet, so no sync runs and the outcome is null.
    return new RestoreToDeviceOutcome({ recreation, outcome: null });
  }
  // Past the check above the wallet is here, newly made or present before, and both cases have its
  // id.
  const { walletId } = recreation;
  if (recreation instanceof WalletAlreadyHere) {
    AppLogger.i(`CloudBackup: the wallet is already on this device as "${walletId}".`);
  }
  const wallet = registry.byId(walletId);
  // A wallet with the state "skipped" keeps it: restoring must not turn it into a backed-up one.
  if (wallet && (await coverage.forWallet(walletId))?.state !== 'skipped') {
    // One generation can be named only when there is one branch. With two, the record may come
    // from either, so the id is null.
    const [first, ...forks] = branches;
    await coverage.put(
      new SeedCoverage({
        key: walletId,
        coin: wallet.coin.name,
        state: 'published',
        fingerprint,
        updatedAtMs: clock.now(),
        publishedGenerationId: first && forks.length === 0 ? first.header.generationId : null,
      }),
    );
  }
  await states.update((state) => state.dirtyFor('restore'));
  return new RestoreToDeviceOutcome({ recreation, outcome: await runSync(tools, 'manual') });
}

async function findSeed(
  branches: readonly ResolvedBranch[],
  fingerprint: string,
): Promise<SeedRecord | null> {
  // Branches are merged first, so a record that only one side of a fork has can be found too.
  // Entries that aren't a SeedRecord can't be restored and count as not found.
  const payload = await BackupPayload.mergeOrEmpty(branches);
  const entries = seedsSection.entries(payload.sectionOrEmpty(seedsSection));
  return (
    entries.filter((entry) => entry instanceof SeedRecord).find((seed) => seed.fingerprint === fingerprint) ??
    null
  );
}
