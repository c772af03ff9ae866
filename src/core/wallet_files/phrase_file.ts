import type { FileSystem } from '#/platform/files/file_system';
import { CoinType } from '../coins/coin_type';
import { withKeystoreLock } from '../keystore/keystore_lock';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { recordOfId } from './record_of_id';

/** How the names end of the files that open a wallet of this id: the one with its phrase, and the copy of that. */
export function phraseFileEnds(walletId: string): readonly [original: string, copy: string] {
  // The main file of a Monero wallet has only what the chain brings back.
  return recordOfId(walletId)?.coin === CoinType.monero ? ['.keys', '.keys.copy'] : ['', '.copy'];
}

/**
 * Many never write their phrase down, so it lies on the disk twice. The copy stays as it was made, because phrases don't
 * change. Never fails.
 */
export async function keepPhraseTwice(files: FileSystem, walletId: string): Promise<void> {
  try {
    await withPhraseFiles(files, walletId, async (original, copy) => {
      if (!(await files.exists(copy))) {
        await files.writeBytes(copy, await files.readBytes(original));
      }
    });
  } catch (error) {
    AppLogger.w(`Wallet files: no copy of the phrase of "${walletId}" (${errorType(error)}).`);
  }
}

/** False when both are lost. A copy takes the place of its original. */
export function hasPhraseFile(files: FileSystem, walletId: string): Promise<boolean> {
  return withPhraseFiles(files, walletId, async (original, copy) => {
    if (await files.exists(original)) {
      return true;
    }
    if (!(await files.exists(copy))) {
      return false;
    }
    await files.writeBytes(original, await files.readBytes(copy));
    AppLogger.w(`Wallet files: "${walletId}" had lost its phrase, which came back from the copy.`);
    return true;
  });
}

/** Not while the wallet is deleted, which would leave one of them. */
function withPhraseFiles<T>(
  files: FileSystem,
  walletId: string,
  work: (original: string, copy: string) => Promise<T>,
): Promise<T> {
  const path = defaultWalletFilePath(files, walletId);
  const [original, copy] = phraseFileEnds(walletId);
  return withKeystoreLock(path, () => work(path + original, path + copy));
}
