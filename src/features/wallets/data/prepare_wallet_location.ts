import type { WalletLocation } from '#/core/wallet/lifecycle_wallet';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { deleteWalletFiles } from '#/core/wallet_files/delete_wallet_files';
import type { CreateWalletParams } from '../domain/create_wallet_params';
import type { WalletServices } from './wallet_services';

/** Where a new wallet goes, with a password of its own. What an earlier try left there is deleted. */
export async function prepareWalletLocation(
  { files, secrets }: Pick<WalletServices, 'files' | 'secrets'>,
  { coin, walletId }: Pick<CreateWalletParams, 'coin' | 'walletId'>,
): Promise<WalletLocation> {
  const path = defaultWalletFilePath(files, walletId);
  await deleteWalletFiles(files, path);
  return { coin, path, password: secrets.walletPassword() };
}
