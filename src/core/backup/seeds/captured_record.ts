/*
 * Joins what the registry knows of a wallet with its keys and first address into one record,
 * without reading or storing anything itself.
 */
import type { WalletKeys } from '../../keystore/wallet_keys';
import type { WalletRecord } from '../../registry/wallet_record';
import { CoinBackupAdapter } from '../format/coins/coin_backup_adapter';
import { SeedRecord } from '../format/seeds/seed_record';
import { SeedSecret } from '../format/seeds/seed_secret';

/** What the backup keeps of a wallet. `address` is its first one. */
export function capturedRecord(
  { coin, createdAt, displayName, id, nameSetByUser }: WalletRecord,
  { derivation, mnemonic, passphrase, restoreHeight }: WalletKeys,
  address: string,
): SeedRecord {
  // The scheme follows from the coin, not from the caller. A missing restore height becomes null,
  // while a height of 0 stays 0.
  return new SeedRecord({
    coin: coin.name,
    scheme: CoinBackupAdapter.forCoin(coin.name).writeScheme,
    derivation,
    expectedAddress: address,
    restoreHeight: restoreHeight ?? null,
    displayName,
    nameSetByUser,
    createdAtMs: createdAt,
    sourceWalletId: id,
    secret: new SeedSecret(mnemonic, passphrase),
  });
}
