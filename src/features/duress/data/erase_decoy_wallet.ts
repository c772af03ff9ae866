import { ProfileId } from '#/core/profile/profile_id';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { deleteWalletFiles } from '#/core/wallet_files/delete_wallet_files';
import { walletFileExists } from '#/core/wallet_files/wallet_file_exists';
import { readWalletOwner } from '#/core/wallet_files/wallet_owners';
import type { FileSystem } from '#/platform/files/file_system';

interface WalletPlaces {
  readonly files: FileSystem;
  readonly storage: SecureStorage;
}

/**
 * Fails when something of the wallet stays. A real wallet is never erased here, whatever led to it: a decoy's has its
 * owner's mark before it has its password, and keeps it until the password has gone.
 */
export async function eraseDecoyWallet(
  { files, storage }: WalletPlaces,
  profileId: ProfileId,
  walletId: string,
): Promise<void> {
  const isWhole = (await storage.readWalletPassword(walletId)) !== null;
  const owner = await readWalletOwner(storage, walletId);
  if (owner !== profileId && (isWhole || !ProfileId.isReal(owner))) {
    throw new Error('not a wallet of this decoy profile');
  }
  await deleteWalletFiles(files, defaultWalletFilePath(files, walletId));
  if (await walletFileExists(files, walletId)) {
    throw new Error('its files could not be deleted');
  }
  await storage.deleteWalletCredentials(walletId);
}
