import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { deleteWalletFiles } from '#/core/wallet_files/delete_wallet_files';
import type { WalletServices } from '../wallet_services';

/** Deletes a wallet's files and then what opens them: a file without its password would stay for ever. */
export async function eraseWallet(
  { files, storage }: Pick<WalletServices, 'files' | 'storage'>,
  walletId: string,
): Promise<void> {
  await deleteWalletFiles(files, defaultWalletFilePath(files, walletId));
  await storage.deleteWalletCredentials(walletId);
}
