/*
 * Gathers the keys from the wallet info and the seed from there or from `readSeed`. If one source
 * fails, the other's yield is still given; with no keys in hand, the seed's error goes to the
 * caller.
 */
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { WalletKeyMaterial } from '../wallet_key_material';
import { parseKeyMaterial } from './parse_key_material';
import type { WalletWorker } from './wallet_worker';

/** `readSeed` asks for the phrase as it is under the seed password. What can't be read is left out while there is any. */
export async function readZanoKeyMaterial(
  worker: WalletWorker,
  seedPassword: string,
  readSeed: () => Promise<string>,
): Promise<WalletKeyMaterial> {
  const material = await readKeys(worker);
  // The wallet info is read without the seed password, so its seed serves only when there is none.
  if (material && material.seed !== '' && seedPassword === '') {
    return material;
  }
  // Cleared, so that a failing `readSeed` can't let the seed without its password through.
  const keys = (material ?? new WalletKeyMaterial()).copyWith({ seed: '' });
  try {
    return new WalletKeyMaterial({ ...keys, seed: await readSeed() });
  } catch (error) {
    if (!keys.hasAny) {
      throw error;
    }
    AppLogger.w(`Zano seed unavailable (${errorType(error)}); revealing keys only`);
    return keys;
  }
}

async function readKeys(worker: WalletWorker): Promise<WalletKeyMaterial | null> {
  try {
    return parseKeyMaterial(await worker.getWalletInfo());
  } catch (error) {
    AppLogger.w(`Zano key material unavailable (${errorType(error)}); falling back to the seed alone`);
    return null;
  }
}
