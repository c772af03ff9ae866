import type { FileSystem } from '#/platform/files/file_system';
import { defaultWalletFilePath } from './default_wallet_file_path';

/** Without its main file, a wallet can be opened from its keys file. */
export async function walletOpenableAt(files: FileSystem, path: string): Promise<boolean> {
  return (await files.exists(path)) || (await files.exists(`${path}.keys`));
}

export function walletFileExists(files: FileSystem, walletId: string): Promise<boolean> {
  return walletOpenableAt(files, defaultWalletFilePath(files, walletId));
}
