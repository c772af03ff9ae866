import { ProfileId } from '../profile/profile_id';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

const ownerKey = (walletId: string) => `wallet_profile_${walletId}`;

/**
 * Keeps beside the password of a decoy's wallet whose it is. Without that, wallets whose list is lost would all be taken
 * for the real profile's, and show that there are decoys.
 */
export async function keepWalletOwner(
  storage: SecureStorage,
  walletId: string,
  profileId: ProfileId,
): Promise<void> {
  if (!ProfileId.isReal(profileId) && !(await storage.contains(ownerKey(walletId)))) {
    await storage.write(ownerKey(walletId), profileId);
  }
}

/** The same for those `among` all decoys' wallets. A store that takes nothing now will take it at another start. */
export async function keepWalletOwners(
  storage: SecureStorage,
  decoys: ReadonlyMap<string, ProfileId>,
  among: ReadonlySet<string>,
): Promise<void> {
  try {
    // At once: somebody waits for the profile to open, and would wait longer the more decoys there are.
    await Promise.all(
      [...decoys]
        .filter(([id]) => among.has(id))
        .map(([id, profileId]) => keepWalletOwner(storage, id, profileId)),
    );
  } catch (error) {
    AppLogger.w(`Registry: whose wallets there are could not be stored (${errorType(error)}).`);
  }
}

export async function readWalletOwner(storage: SecureStorage, walletId: string): Promise<ProfileId> {
  return (await storage.read(ownerKey(walletId))) ?? ProfileId.real;
}
