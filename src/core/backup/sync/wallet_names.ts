import type { DecoyProfiles } from '../../profile/decoy_profiles';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { sameData } from '../collectors/same_data';
import type { BackupPayload } from '../format/backup_payload';
import { BackupRecord } from '../format/records/backup_record';
import { type RecordData, RecordSet } from '../format/records/record_set';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';

interface WalletStores {
  readonly coverage: Pick<SeedCoverageStore, 'all'>;
  readonly registry: Pick<WalletRegistry, 'all' | 'takeName'>;
}

/** Where a baseline has the names of wallets: they travel with the phrases, not in a section of their own. */
export const walletNamesSection = 'wallets';

/** What the wallets of this device are called, by their fingerprints. */
export async function collectWalletNames({ coverage, registry }: WalletStores): Promise<RecordData> {
  const ids = new Map((await coverage.all()).map(({ fingerprint, key }) => [key, fingerprint]));
  return new Map(
    registry.all.flatMap(({ displayName, id, nameSetByUser }) => {
      const fingerprint = ids.get(id);
      return fingerprint ? [[fingerprint, nameData({ displayName, nameSetByUser })] as const] : [];
    }),
  );
}

export function walletNamesIn(payload: BackupPayload): RecordSet {
  const { records } = payload.sectionOrEmpty(seedsSection);
  const seeds = seedsSection.entries(payload.sectionOrEmpty(seedsSection));
  return new RecordSet(
    1,
    seeds.flatMap((seed) => {
      const version = records.get(seed.fingerprint)?.version;
      return seed instanceof SeedRecord && version
        ? [new BackupRecord(seed.fingerprint, version, nameData(seed))]
        : [];
    }),
  );
}

/**
 * Gives wallets the names that the user gave them on another device. Those that were changed here since `before` keep
 * theirs. Gives how many have a new one.
 */
export async function applyWalletNames(
  { coverage, registry, renameDecoysOf }: WalletStores & Pick<DecoyProfiles, 'renameDecoysOf'>,
  names: RecordSet,
  before: RecordData | null,
): Promise<number> {
  let applied = 0;
  for (const { fingerprint, key } of await coverage.all()) {
    const wallet = registry.all.find(({ id }) => id === key);
    const given = names.records.get(fingerprint ?? '')?.data;
    if (!wallet || !given || given.u !== true || typeof given.n !== 'string') {
      continue;
    }
    const held = nameData(wallet);
    const isChangedHere = before !== null && !sameData(held, before.get(fingerprint ?? '') ?? null);
    if (!isChangedHere && !sameData(held, given)) {
      await registry.takeName(key, given.n);
      await renameDecoysOf(wallet, given.n);
      applied += 1;
    }
  }
  return applied;
}

export function nameData({ displayName, nameSetByUser }: { displayName: string; nameSetByUser: boolean }) {
  return { n: displayName, u: nameSetByUser };
}
