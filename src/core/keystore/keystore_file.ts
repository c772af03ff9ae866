import type { FileSystem } from '#/platform/files/file_system';
import { constantTimeEquals } from '../crypto/constant_time_equals';
import { WalletException } from '../error/exceptions';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { withKeystoreLock } from './keystore_lock';
import {
  decryptKeystoreV2,
  deriveKeystoreKeyV2,
  type KeystoreNamespace,
  newKeystoreV2Salt,
  parseKeystoreV2,
  sealKeystoreV2,
} from './keystore_v2';

interface KeystoreContent {
  readonly namespace: KeystoreNamespace;
  readonly password: string;
  /** The chain's own record of the seed. */
  readonly payload: Uint8Array;
  /** Spares the derivation: the key that belongs to the password, and its salt. */
  readonly prepared?: { readonly key: Uint8Array; readonly salt: Uint8Array };
}

/** The old file stays whole until the new one is, and when anything fails. */
export function writeKeystoreAtomically(files: FileSystem, path: string, text: string): Promise<void> {
  return withKeystoreLock(path, () => replaceKeystore(files, path, text));
}

/** Writes a version 2 key file. Only for passwords that `isWalletSecretPassword` accepts. */
export function writeKeystoreV2(files: FileSystem, path: string, content: KeystoreContent): Promise<void> {
  return withKeystoreLock(path, () => replaceWithV2(files, path, content));
}

/**
 * Rewrites a version 1 key file, which the caller has just read as `textAsRead`, as version 2. Never fails: the old
 * file serves as well. Answers whether it was rewritten.
 */
export function migrateKeystoreToV2(
  files: FileSystem,
  path: string,
  content: KeystoreContent,
  { coinLabel, textAsRead }: { readonly coinLabel: string; readonly textAsRead: string },
): Promise<boolean> {
  return withKeystoreLock(path, async () => {
    try {
      if ((await files.readText(path)) !== textAsRead) {
        return false;
      }
      await replaceWithV2(files, path, content);
      AppLogger.i(`Keystore: moved a ${coinLabel} wallet file to format v2.`);
      return true;
    } catch (error) {
      AppLogger.w(
        `Keystore: kept a ${coinLabel} wallet file on format v1; moving it to v2 failed (${errorType(error)}).`,
      );
      return false;
    }
  });
}

/** `verify` tells whether the text that arrived on the disk is good. */
async function replaceKeystore(
  files: FileSystem,
  path: string,
  text: string,
  verify?: (written: string) => Promise<boolean>,
): Promise<void> {
  await files.makeFolder(path.slice(0, path.lastIndexOf('/')));
  const newPath = `${path}.tmp`;
  try {
    await files.writeText(newPath, text);
    if (verify && !(await verify(await files.readText(newPath)).catch(() => false))) {
      throw new WalletException('The keystore did not read back as written');
    }
    await files.rename(newPath, path);
  } catch (error) {
    // The first failure is the one to report.
    await files.delete(newPath).catch(() => {});
    throw error;
  }
}

async function replaceWithV2(files: FileSystem, path: string, content: KeystoreContent): Promise<void> {
  const { namespace, password, payload, prepared } = content;
  const salt = prepared?.salt ?? newKeystoreV2Salt();
  const key = prepared?.key ?? (await deriveKeystoreKeyV2(password, salt, namespace));
  const text = await sealKeystoreV2(namespace, key, payload, salt);
  await replaceKeystore(files, path, text, async (written) => {
    const keystore = parseKeystoreV2(JSON.parse(written));
    return constantTimeEquals(await decryptKeystoreV2(keystore, namespace, password), payload);
  });
}
