import type { FileSystem } from '#/platform/files/file_system';
import { withKeystoreLock } from '../keystore/keystore_lock';
import { AppLogger } from '../utils/logger';

/** What the wallet engines and key stores add to a wallet's path. */
const suffixes = [
  // A copy that outlives its original would bring the wallet back.
  '.copy',
  '.keys.copy',
  '',
  '.keys',
  '.address.txt',
  '.background',
  '.scan-pending',
  '.corrupt',
  '.keys.corrupt',
  '.unportable',
  '.new',
  '.bdk.sqlite',
  '.bdk.sqlite.new', // On a full disk it never becomes the database.
  '.bdk.sqlite-wal',
  '.bdk.sqlite-shm',
  '.bdk.sqlite-journal',
  '.bdk.sqlite.lock',
  '.zec.sqlite',
  '.zec.sqlite-wal',
  '.zec.sqlite-shm',
  '.zec.sqlite-journal',
  '.bch.json',
  '.bch.json.tmp',
  '.sol.json',
  '.sol.json.tmp',
  '.payments.json',
  '.tron.json', // Of earlier versions.
  '.tmp',
];

/**
 * Never fails: a file that can't be deleted is logged and left. A key file that is being written is waited for, or it
 * would be there again afterwards.
 */
export function deleteWalletFiles(files: FileSystem, path: string): Promise<void> {
  return withKeystoreLock(path, async () => {
    for (const suffix of suffixes) {
      try {
        // A crash leaves the lock of a database, which is a folder.
        await (suffix.endsWith('.lock') ? files.deleteTree(path + suffix) : files.delete(path + suffix));
      } catch (error) {
        AppLogger.w(`deleteWalletFiles: could not delete "${path}${suffix}" (${error})`);
      }
    }
  });
}
