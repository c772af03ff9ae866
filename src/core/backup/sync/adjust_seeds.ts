import type { WalletRecord } from '../../registry/wallet_record';
import type { RecordSet } from '../format/records/record_set';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import type { SyncBaseline } from './sync_baseline';
import { nameData, walletNamesSection } from './wallet_names';

interface DeviceWallets {
  readonly coverage: Pick<SeedCoverageStore, 'all' | 'archivedFingerprints'>;
  readonly wallets: readonly WalletRecord[];
  readonly baseline: SyncBaseline;
  /** Fingerprints of those that were not in the backup until now, or are read again. */
  readonly fresh: ReadonlySet<string>;
}

/**
 * The phrases in the backup of which this device knows better: wallets that got another name here, that were deleted here,
 * or that came back.
 */
export async function adjustSeeds(
  seeds: RecordSet,
  { baseline, coverage, fresh, wallets }: DeviceWallets,
): Promise<readonly SeedRecord[]> {
  const archived = await coverage.archivedFingerprints();
  const fingerprints = new Map((await coverage.all()).map(({ fingerprint, key }) => [key, fingerprint]));
  const held = new Map(wallets.map((wallet) => [fingerprints.get(wallet.id), wallet]));
  // One that was deleted here long ago may live on another device, which then has said so. And of wallets that this device
  // has lost, with all that it knew of them, nobody can say that the user deleted them.
  const before = baseline.sections.get(walletNamesSection);
  const isDeletedNow = (fingerprint: string) =>
    archived.has(fingerprint) &&
    (fresh.has(fingerprint) || (before?.has(fingerprint) ?? baseline.generationId === null));
  return seedsSection.entries(seeds).flatMap((seed) => {
    if (!(seed instanceof SeedRecord)) {
      return [];
    }
    const wallet = held.get(seed.fingerprint);
    if (!wallet) {
      return isDeletedNow(seed.fingerprint) && !seed.archived ? seed.copyWith({ archived: true }) : [];
    }
    const record = seeds.records.get(seed.fingerprint);
    const isBehind = record !== undefined && baseline.sawNewer(walletNamesSection, record);
    const { displayName, nameSetByUser } = isBehind || namedHere(wallet, seed, baseline) ? wallet : seed;
    const isKnown =
      !seed.archived && seed.displayName === displayName && seed.nameSetByUser === nameSetByUser;
    return isKnown ? [] : seed.copyWith({ archived: false, displayName, nameSetByUser });
  });
}

/** Whether the wallet's name on this device is newer than that in the backup. */
function namedHere(wallet: WalletRecord, seed: SeedRecord, baseline: SyncBaseline): boolean {
  if (wallet.displayName === '') {
    return false;
  }
  const isKnown = baseline.sections.get(walletNamesSection)?.has(seed.fingerprint) ?? false;
  return isKnown
    ? !baseline.sawUnchanged(walletNamesSection, seed.fingerprint, nameData(wallet))
    : wallet.nameSetByUser || !seed.nameSetByUser;
}
