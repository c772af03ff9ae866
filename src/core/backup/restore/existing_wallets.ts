import type { WalletRecord } from '../../registry/wallet_record';
import { CoinBackupAdapter } from '../format/coins/coin_backup_adapter';
import type { SeedRecord } from '../format/seeds/seed_record';

/** Fingerprint to wallet id, for those of the wallets whose phrase lies in a key file. */
export type KeystoreFingerprints = (wallets: readonly WalletRecord[]) => Promise<ReadonlyMap<string, string>>;

/**
 * Which of the phrases have a wallet on this device: fingerprint to wallet id. Most are told by their address, and key
 * files are read only for the rest, because each takes its time.
 */
export async function findExistingWallets(
  seeds: readonly SeedRecord[],
  wallets: readonly WalletRecord[],
  keystoreFingerprints: KeystoreFingerprints,
): Promise<ReadonlyMap<string, string>> {
  const found = new Map<string, string>();
  for (const seed of seeds) {
    const wallet = wallets.find((wallet) => hasAddressOf(wallet, seed));
    if (wallet) {
      found.set(seed.fingerprint, wallet.id);
    }
  }
  const left = seeds.filter(({ fingerprint }) => !found.has(fingerprint));
  const matched = new Set(found.values());
  const candidates = wallets.filter(
    ({ coin, id }) => !matched.has(id) && left.some((seed) => seed.coin === coin.name),
  );
  if (candidates.length > 0) {
    const byFingerprint = await keystoreFingerprints(candidates);
    for (const { coin, fingerprint } of left) {
      const id = byFingerprint.get(fingerprint);
      if (id !== undefined && candidates.some((wallet) => wallet.id === id && wallet.coin.name === coin)) {
        found.set(fingerprint, id);
      }
    }
  }
  return found;
}

function hasAddressOf({ coin, receiveAddress }: WalletRecord, seed: SeedRecord): boolean {
  if (coin.name !== seed.coin || !receiveAddress) {
    return false;
  }
  const { normaliseAddress } = CoinBackupAdapter.forCoin(seed.coin);
  return normaliseAddress(receiveAddress) === normaliseAddress(seed.expectedAddress);
}
