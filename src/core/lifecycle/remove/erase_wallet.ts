import { defaultWalletFilePath } from '../../wallet_files/default_wallet_file_path';
import { deleteWalletFiles } from '../../wallet_files/delete_wallet_files';
import { walletFileExists } from '../../wallet_files/wallet_file_exists';
import type { WalletServices } from '../wallet_services';

/** Deletes a wallet's files and then what opens them: a file without its password would stay for ever. */
export async function eraseWallet(
  { files, storage }: Pick<WalletServices, 'files' | 'storage'>,
  walletId: string,
): Promise<void> {
  await deleteWalletFiles(files, defaultWalletFilePath(files, walletId));
  if (await walletFileExists(files, walletId)) {
    // What has a path and no password counts as never finished, and as no wallet that lost its password.
    await storage.deleteWalletPassword(walletId);
    throw new Error('its files could not be deleted');
  }
  await storage.deleteWalletCredentials(walletId);
}
