import { ProfileId } from '#/core/profile/profile_id';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { walletFileExists } from '#/core/wallet_files/wallet_file_exists';
import { readWalletOwner } from '#/core/wallet_files/wallet_owners';
import { eraseWallet } from '#/features/wallets/data/erase_wallet';
import type { FileSystem } from '#/platform/files/file_system';

interface WalletPlaces {
  readonly files: FileSystem;
  readonly storage: SecureStorage;
}

/**
 * Fails when something of the wallet stays. A real wallet is never erased here, whatever led to it: a decoy's has its
 * owner's mark before it has its password, and keeps it until the password has gone.
 */
export async function eraseDecoyWallet({ files, storage }: WalletPlaces, walletId: string): Promise<void> {
  const isWhole = (await storage.readWalletPassword(walletId)) !== null;
  if (isWhole && ProfileId.isReal(await readWalletOwner(storage, walletId))) {
    throw new Error('not the wallet of a decoy');
  }
  await eraseWallet({ files, storage }, walletId);
  if (await walletFileExists(files, walletId)) {
    throw new Error('its files could not be deleted');
  }
}
