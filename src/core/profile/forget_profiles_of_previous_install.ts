import { equals } from '#/toolkit/equality';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { unfinishedDecoysKey } from './decoy_profiles';
import { ProfileIndex } from './profile_index';
import type { ProfileIndexStore } from './profile_index_store';
import type { ProfileVault } from './profile_vault';

interface PreviousInstall {
  readonly indexStore: ProfileIndexStore;
  /** True also when that can't be told for sure. */
  readonly realProfileHasWallets: boolean;
  readonly storage: SecureStorage;
  readonly vault: ProfileVault;
}

/**
 * Without real wallets there are no decoys. The secure storage can outlive everything else that the app keeps, and then
 * has empty shells of them; whole ones are left when the app ended right after the last real wallet was deleted.
 * From now on no PIN opens anything. Answers whether there are any: whoever asked has to erase them then.
 */
export async function forgetProfilesOfPreviousInstall({
  indexStore,
  realProfileHasWallets,
  storage,
  vault,
}: PreviousInstall): Promise<boolean> {
  if (realProfileHasWallets) {
    return false;
  }
  try {
    const index = await indexStore.read();
    if (equals(index, ProfileIndex.initial) && !(await storage.contains(unfinishedDecoysKey))) {
      return false;
    }
    for (const slot of [1, 2] as const) {
      if (await storage.hasPin(`s${slot}`)) {
        await vault.freeSlot(slot);
      }
    }
    await storage.deleteWalletCredentials('primary');
    AppLogger.w('Profile: forgot the decoy profiles of a previous install.');
    return true;
  } catch (error) {
    AppLogger.w(`Profile: leftovers not cleared (${errorType(error)}).`);
    return false;
  }
}
