import { type FileSystem, FileSystemError } from '#/platform/files/file_system';
import { equals } from '#/toolkit/equality';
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
 * For a wallet that has just been made or opened, so that its file is whole. Many never write their phrase down, so it lies
 * on the disk twice. Never fails.
 */
export async function keepPhraseTwice(files: FileSystem, walletId: string): Promise<void> {
  try {
    await withPhraseFiles(files, walletId, async (original, copy) => {
      // A Zano wallet's file has all that was scanned, too. Its phrase stays the same.
      if (recordOfId(walletId)?.coin === CoinType.zano && (await files.exists(copy))) {
        return;
      }
      const content = await files.readBytes(original);
      if (!equals(content, await readOrNull(files, copy))) {
        await files.writeBytes(copy, content);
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

/** For a wallet that doesn't open: its file may be damaged. Null when the copy says the same, or there is none. */
export async function otherPhraseOf(files: FileSystem, walletId: string): Promise<Uint8Array | null> {
  try {
    return await withPhraseFiles(files, walletId, async (original, copy) => {
      const content = await readOrNull(files, copy);
      return equals(content, await readOrNull(files, original)) ? null : content;
    });
  } catch (error) {
    AppLogger.w(`Wallet files: the copy of "${walletId}" can't be read (${errorType(error)}).`);
    return null;
  }
}

/** Puts it into the original's place, which is kept aside. Gives what takes that back. */
export async function tryOtherPhrase(
  files: FileSystem,
  walletId: string,
  phrase: Uint8Array,
): Promise<() => Promise<void>> {
  const takeBack = (original: string) => files.rename(`${original}.corrupt`, original);
  await withPhraseFiles(files, walletId, async (original) => {
    await files.rename(original, `${original}.corrupt`);
    try {
      await files.writeBytes(original, phrase);
    } catch (error) {
      await takeBack(original);
      throw error;
    }
  });
  AppLogger.w(`Wallet files: "${walletId}" doesn't open, and is tried from its copy.`);
  return () => withPhraseFiles(files, walletId, takeBack);
}

/** Null also for a file on a broken part of the disk. */
async function readOrNull(files: FileSystem, path: string): Promise<Uint8Array | null> {
  try {
    return (await files.exists(path)) ? await files.readBytes(path) : null;
  } catch (error) {
    if (error instanceof FileSystemError && error.code === 'EIO') {
      return null;
    }
    throw error;
  }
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
