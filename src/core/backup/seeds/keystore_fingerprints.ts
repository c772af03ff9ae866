/*
 * Matches wallets to a backup by reading their key files one after the other. Wallets without a
 * key file, and those whose read is skipped, fails or throws, are left out of the map.
 */
import type { WalletRecord } from '../../registry/wallet_record';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { isKeystoreCoin } from './engine_wallet_secret_reader';
import { SeedCaptured } from './seed_capture_result';
import type { WalletSeedReader } from './wallet_seed_reader';

/** Which wallets of a backup are on this device: fingerprint to wallet id, for chains with key files. */
export async function keystoreFingerprints(
  reader: Pick<WalletSeedReader, 'readKeystore'>,
  wallets: readonly WalletRecord[],
): Promise<ReadonlyMap<string, string>> {
  const ids = new Map<string, string>();
  for (const wallet of wallets) {
    if (isKeystoreCoin(wallet.coin)) {
      try {
        const result = await reader.readKeystore(wallet);
        // The first wallet wins: if `w1` and `w2` share a fingerprint, it leads to `w1`. An
        // unverified result counts too.
        if (result instanceof SeedCaptured && !ids.has(result.record.fingerprint)) {
          ids.set(result.record.fingerprint, wallet.id);
        }
      } catch (error) {
        AppLogger.w(`SeedReader: could not read "${wallet.id}" to match it (${errorType(error)}).`);
      }
    }
  }
  return ids;
}
