import type { FileSystem } from '#/platform/files/file_system';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

type Passwords = Pick<SecureStorage, 'walletsWithPassword'>;
type Files = Pick<FileSystem, 'folders' | 'list'>;

/** What the device has of wallets, whatever any list of them says. By the wallets' ids. */
export interface WalletTraces {
  readonly passwords: ReadonlySet<string>;
  /** A wallet that was set aside as damaged counts too. */
  readonly files: ReadonlySet<string>;
}

/** Other files of a wallet don't bring it back. */
const walletFileName = /^wallet_([^.]+)(\.keys|\.corrupt)?$/;

/** Fails when one of the stores can't be read: that is not the same as "nothing there". */
export async function readWalletTraces(storage: Passwords, files: Files): Promise<WalletTraces> {
  const [passwords, withFile] = await Promise.all([storage.walletsWithPassword(), walletsWithFile(files)]);
  return { passwords, files: withFile };
}

export async function walletsWithFile(files: Files): Promise<ReadonlySet<string>> {
  const entries = await files.list(files.folders.applicationSupport);
  const ids = entries.map(({ name }) => walletFileName.exec(name)?.[1]);
  return new Set(ids.filter((id) => id !== undefined));
}

/** Whether there is a file or a password of any wallet, apart from those `except`. True in doubt. */
export async function areWalletsLeft(
  storage: Passwords,
  files: Files,
  except: ReadonlySet<string> = new Set(),
): Promise<boolean> {
  try {
    const traces = await readWalletTraces(storage, files);
    return [...traces.passwords, ...traces.files].some((id) => !except.has(id));
  } catch (error) {
    AppLogger.w(`Registry: not known whether wallets are left (${errorType(error)}).`);
    return true;
  }
}
