/*
 * Looks at the wallet's default path with each ending from `phraseFileEnds`; one hit is enough,
 * and a lookup that fails rejects the whole answer.
 */
import type { FileSystem } from '#/platform/files/file_system';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { phraseFileEnds } from './phrase_file';

/** Whether the wallet can still be opened. */
export async function walletFileExists(files: FileSystem, walletId: string): Promise<boolean> {
  const path = defaultWalletFilePath(files, walletId);
  const found = await Promise.all(phraseFileEnds(walletId).map((end) => files.exists(path + end)));
  return found.includes(true);
}
