import type { Device } from '#/platform/device';
import type { FileSystem } from '#/platform/files/file_system';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

const markName = 'installed';

/**
 * The secure storage can outlive all else, as when a phone's app is installed again. Then it has the passwords of
 * wallets that are gone for good. Only a start that finds nothing else of an earlier one counts as that: what is
 * missing beside other things may come back, and a password can't. Belongs before anything is stored. Never fails.
 *
 * Such a start leaves a file among the databases. Preferences and wallets' files may both be out of reach one day, and
 * until a wallet's page has kept something there, nothing else would tell that the passwords are this installation's.
 */
export async function forgetWalletsOfPreviousInstall(
  storage: SecureStorage,
  { files, preferences }: Pick<Device, 'files' | 'preferences'>,
): Promise<void> {
  if (preferences.getKeys().size > 0) {
    return;
  }
  await forgetUnlessFound(storage, files);
  try {
    await files.writeText(`${files.folders.databases}/${markName}`, '');
  } catch (error) {
    AppLogger.w(`This installation could not be marked (${errorType(error)}).`);
  }
}

async function forgetUnlessFound(storage: SecureStorage, files: FileSystem): Promise<void> {
  try {
    const { withPassword: walletIds } = await storage.storedWallets();
    if (walletIds.size === 0 || (await hasFiles(files))) {
      return;
    }
    for (const id of walletIds) {
      await storage.deleteWalletCredentials(id);
      AppLogger.w(
        `Wallet file for "${id}" is missing; cleared stale unlock credentials (likely a reinstall). Routing to onboarding.`,
      );
    }
  } catch (error) {
    AppLogger.e('The passwords of a previous install could not be checked; left as they are.', error);
  }
}

async function hasFiles(files: FileSystem): Promise<boolean> {
  const { applicationSupport, databases, documents } = files.folders;
  const contents = await Promise.all(
    [applicationSupport, databases, documents].map((folder) => files.list(folder)),
  );
  return contents.flat().length > 0;
}
