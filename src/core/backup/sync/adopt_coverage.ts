/*
 * Merges the branches of an existing backup into one payload and compares its seeds with the
 * wallets in the registry. Each wallet's coverage then becomes published, skipped or notCaptured,
 * or stays as it is. Matching goes by fingerprint first, and by coin and address for wallets whose
 * phrase was not read yet.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { CoinName } from '../../coins/coin_type';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { AppLogger } from '../../utils/logger';
import { BackupPayload } from '../format/backup_payload';
import { CoinBackupAdapter } from '../format/coins/coin_backup_adapter';
import { removedWalletsOf } from '../format/removed_wallets';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import { SeedCoverage } from '../seeds/seed_coverage';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import type { ResolvedBranch } from './branch_resolution';
import { removedByUserReason } from './wallet_backup_status';

interface CoverageTools {
  readonly coverage: SeedCoverageStore;
  readonly registry: Pick<WalletRegistry, 'all'>;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * Recognises this device's wallets in a backup that was there before: their phrases needn't be read again. `hadBackup`
 * says that the device may believe in an older backup, which is another one than this.
 */
export async function adoptCoverage(
  { clock, coverage, registry }: CoverageTools,
  branches: readonly ResolvedBranch[],
  hadBackup: boolean,
): Promise<void> {
  const payload = await BackupPayload.mergeOrEmpty(branches);
  const removed = removedWalletsOf(payload);
  // Removed wallets are taken out before both maps are built, so they can't come back through a
  // matching address either.
  const seeds = seedsSection
    .entries(payload.sectionOrEmpty(seedsSection))
    .filter((seed) => seed instanceof SeedRecord)
    .filter(({ fingerprint }) => !removed.has(fingerprint));
  const byFingerprint = new Map(seeds.map((seed) => [seed.fingerprint, seed]));
  const byAddress = new Map(seeds.map((seed) => [addressKey(seed.coin, seed.expectedAddress), seed]));
  const [first, ...forks] = branches;
  // A generation can be named only when there is exactly one branch. With none, or with two that
  // are still to be merged, it is null.
  const publishedGenerationId = first && forks.length === 0 ? first.header.generationId : null;
  const counts = { matched: 0, reread: 0, removed: 0 };
  for (const { coin, id: key, receiveAddress } of registry.all) {
    const known = await coverage.forWallet(key);
    const fingerprint = known?.fingerprint ?? null;
    const changed = { key, coin: coin.name, updatedAtMs: clock.now() };
    // Skipped wallets stay skipped, even if the backup holds their phrase.
    if (known?.state === 'skipped') {
      continue;
    }
    // Comes before the search for a seed, since removed ones are missing there and would look like
    // wallets to be read again.
    if (fingerprint !== null && removed.has(fingerprint)) {
      const reason = removedByUserReason;
      await coverage.put(new SeedCoverage({ ...changed, state: 'skipped', fingerprint, reason }));
      counts.removed += 1;
      continue;
    }
    // The fingerprint wins over the address. A wallet with neither a known fingerprint nor a
    // receive address finds nothing.
    const seed =
      byFingerprint.get(fingerprint ?? '') ??
      (receiveAddress ? byAddress.get(addressKey(coin.name, receiveAddress)) : undefined);
    if (!seed) {
      // What was captured or published for another backup doesn't help this one, so the phrase has
      // to be read again. Without an older backup the coverage stays, and a phrase already
      // captured needn't be read twice.
      if (known && hadBackup && (known.state === 'captured' || known.state === 'published')) {
        await coverage.put(known.copyWith({ state: 'notCaptured', updatedAtMs: changed.updatedAtMs }));
        counts.reread += 1;
      }
    } else if (known?.state !== 'published' || fingerprint !== seed.fingerprint) {
      // Reached unless the wallet is already published under this fingerprint, so a second run
      // over the same backup writes nothing here.
      await coverage.put(
        new SeedCoverage({
          ...changed,
          state: 'published',
          fingerprint: seed.fingerprint,
          publishedGenerationId,
        }),
      );
      counts.matched += 1;
    }
  }
  // Stays silent when no coverage changed.
  if (counts.matched + counts.reread + counts.removed > 0) {
    const reread = counts.reread > 0 ? `, ${counts.reread} re-read` : '';
    const gone = counts.removed > 0 ? `, ${counts.removed} removed by the account` : '';
    AppLogger.i(
      `CloudBackup: enable matched ${counts.matched} local wallet(s) to the account's backup${reread}${gone}.`,
    );
  }
}

/**
 * The coin keeps equal addresses on two chains apart, and normalising lets two spellings of one
 * address meet. Both sides of the lookup must use this key.
 */
function addressKey(coin: CoinName, address: string): string {
  return `${coin}|${CoinBackupAdapter.forCoin(coin).normaliseAddress(address)}`;
}
