import { equals } from '#/toolkit/equality';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { ProfileId } from './profile_id';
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
 * The secure storage can outlive everything else that the app keeps. Then its decoy profiles are empty shells, and no
 * PIN may open them any more. Answers whether there were any.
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
    if (equals(index, ProfileIndex.initial)) {
      return false;
    }
    for (const id of index.descendantsOf(ProfileId.real)) {
      await storage.delete(`wallet_biometric_${id}`);
    }
    for (const slot of [1, 2] as const) {
      if (await storage.hasPin(`s${slot}`)) {
        await vault.freeSlot(slot);
      }
    }
    // Last, so that the next start goes on when something fails before.
    await indexStore.write(ProfileIndex.initial);
    AppLogger.w('Profile: forgot the decoy profiles of a previous install.');
    return true;
  } catch (error) {
    AppLogger.w(`Profile: leftovers not cleared (${errorType(error)}).`);
    return false;
  }
}
