import type { FileSystem } from '#/platform/files/file_system';
import type { KeyFileLocation } from '../../keystore/key_file';
import { AppLogger } from '../../utils/logger';
import { ZcashAccountSpec, type ZcashCore, ZcashDatabaseRefused } from './zcash_core';
import { refuseQsk } from './zcash_derivation';
import type { ZcashKeys } from './zcash_key_file';
import type { ZcashSession } from './zcash_session';

export interface ZcashSessionOpener {
  readonly core: ZcashCore;
  readonly files: FileSystem;
  readonly file: KeyFileLocation;
  readonly serverUrl: string;
}

/**
 * Opens the wallet's database beside its key file. One that can't belong to the wallet any more is made anew and filled
 * from the chain. Any other trouble, such as a full disk, may pass, and hours of scanning are in there: it is an error.
 */
export async function openZcashSession(
  { core, file, files, serverUrl }: ZcashSessionOpener,
  { derivation, mnemonic, passphrase, restoreHeight: birthday }: ZcashKeys,
): Promise<ZcashSession> {
  refuseQsk(derivation);
  const { accountIndex } = derivation;
  const spec = new ZcashAccountSpec({ mnemonic, passphrase, accountIndex, birthday });
  const database = { path: zcashDatabasePath(file.path), password: file.password, serverUrl };
  try {
    return await core.openSession(spec, database);
  } catch (error) {
    if (!(error instanceof ZcashDatabaseRefused)) {
      throw error;
    }
    AppLogger.w(`Zcash: database rejected (${error.message}); rebuilding it from the keystore`);
    await discardZcashDatabase(files, file.path);
    return core.openSession(spec, database);
  }
}

/** Deletes what the engine has stored for the wallet of this path. */
export async function discardZcashDatabase(files: FileSystem, walletPath: string): Promise<void> {
  for (const end of ['', '-wal', '-shm', '-journal']) {
    await files.delete(zcashDatabasePath(walletPath) + end);
  }
}

const zcashDatabasePath = (walletPath: string) => `${walletPath}.zec.sqlite`;
