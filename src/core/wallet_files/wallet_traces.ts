import type { FileSystem } from '#/platform/files/file_system';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { phraseFileEnds } from './phrase_file';

type Passwords = Pick<SecureStorage, 'storedWallets'>;
type Files = Pick<FileSystem, 'folders' | 'list'>;

/** What the device has of wallets, whatever any list of them says. By the wallets' ids. */
export interface WalletTraces {
  readonly passwords: ReadonlySet<string>;
  /** One that was set aside as damaged counts too, but none whose making was interrupted. */
  readonly files: ReadonlySet<string>;
}

const walletFileName = /^wallet_([^.]+)(.*)$/;

/** Fails when one of the stores can't be read: that is not the same as "nothing there". */
export async function readWalletTraces(storage: Passwords, files: Files): Promise<WalletTraces> {
  const [{ withFilePath: begun, withPassword: passwords }, withFile] = await Promise.all([
    storage.storedWallets(),
    walletsWithFile(files),
  ]);
  // Lost passwords take the paths with them.
  const isUnfinished = (id: string) => begun.has(id) && !passwords.has(id);
  return { passwords, files: new Set([...withFile].filter((id) => !isUnfinished(id))) };
}

export async function walletsWithFile(files: Files): Promise<ReadonlySet<string>> {
  const entries = await files.list(files.folders.applicationSupport);
  const ids = entries.flatMap(({ name }) => {
    const [, id = '', end = ''] = walletFileName.exec(name) ?? [];
    // Other files don't bring a wallet back.
    return id !== '' && [...phraseFileEnds(id), '.corrupt'].includes(end) ? id : [];
  });
  return new Set(ids);
}

/** Whether there is a file or a password of any wallet, apart from those `except`. True in doubt. */
export async function areWalletsLeft(
  storage: Passwords,
  files: Files,
  except: Pick<ReadonlySet<string>, 'has'> = new Set(),
): Promise<boolean> {
  try {
    const traces = await readWalletTraces(storage, files);
    return [...traces.passwords, ...traces.files].some((id) => !except.has(id));
  } catch (error) {
    AppLogger.w(`Registry: not known whether wallets are left (${errorType(error)}).`);
    return true;
  }
}
