/*
 * Turns the seed entries of a backup into a sorted list of wallets, including those that this
 * version can't read. Readable entries bring typed fields, while the others bring raw values that
 * are tested one by one and replaced where they don't fit. What is on this device is handed in and
 * decides onThisDevice, and for readable entries the name too.
 */
import { CoinType } from '../../coins/coin_type';
import type { BackupPayload } from '../format/backup_payload';
import { isSafeJsonInteger } from '../format/json/json_numbers';
import { seedsSection } from '../format/sections/seeds_section';
import { SeedRecord } from '../format/seeds/seed_record';
import type { UnknownSeedRecord } from '../format/seeds/unknown_seed_record';
import { BackedUpWallet } from './backed_up_wallet';

interface WalletsHere {
  readonly fingerprints: ReadonlySet<string>;
  /** By fingerprint. */
  readonly names: ReadonlyMap<string, string>;
}

/** The wallets in a backup, the oldest first. */
export function backedUpWalletsOf(payload: BackupPayload, here: WalletsHere): BackedUpWallet[] {
  const entries = seedsSection.entries(payload.sectionOrEmpty(seedsSection));
  // An unreadable entry without a usable time counts as 0 and so comes before the dated ones.
  // Equal times are ordered by fingerprint, 'a1' before 'b2', which keeps the order independent of
  // the payload's.
  return entries
    .map((entry) => (entry instanceof SeedRecord ? readable(entry, here) : unreadable(entry, here)))
    .sort((a, b) => a.createdAtMs - b.createdAtMs || (a.fingerprint < b.fingerprint ? -1 : 1));
}

function readable(
  { archived, coin, createdAtMs, displayName, fingerprint }: SeedRecord,
  { fingerprints, names }: WalletsHere,
): BackedUpWallet {
  // The name in use on this device wins; the one in the backup is for wallets that have none here.
  return new BackedUpWallet({
    fingerprint,
    coinName: coin,
    coin: CoinType[coin],
    displayName: names.get(fingerprint) ?? displayName,
    createdAtMs,
    archived,
    onThisDevice: fingerprints.has(fingerprint),
    unreadableDetail: null,
    unknownCause: null,
    network: null,
  });
}

function unreadable(
  { cause, coin, detail, fingerprint, raw }: UnknownSeedRecord,
  { fingerprints }: WalletsHere,
): BackedUpWallet {
  // Nothing has checked the types of these values. An archived of 1 becomes false, a network of 7
  // becomes null, and an empty displayName gives way to the coin.
  const { archived, createdAtMs, displayName, network } = raw;
  return new BackedUpWallet({
    fingerprint,
    coinName: coin,
    coin: CoinType.byName(coin),
    displayName: typeof displayName === 'string' && displayName !== '' ? displayName : coin,
    createdAtMs: isSafeJsonInteger(createdAtMs) ? createdAtMs : 0,
    archived: archived === true,
    onThisDevice: fingerprints.has(fingerprint),
    unreadableDetail: detail,
    unknownCause: cause,
    network: typeof network === 'string' ? network : null,
  });
}
