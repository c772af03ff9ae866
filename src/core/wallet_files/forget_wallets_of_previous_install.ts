import type { Device } from '#/platform/device';
import type { FileSystem } from '#/platform/files/file_system';
import type { SecureStorage } from '../storage/secure_storage';
import { AppLogger } from '../utils/logger';

/**
 * The secure storage can outlive all else, as when a phone's app is installed again. Then it has the passwords of
 * wallets that are gone for good. Only a start that finds nothing else of an earlier one counts as that: what is
 * missing beside other things may come back, and a password can't. Belongs before anything is stored. Never fails.
 */
export async function forgetWalletsOfPreviousInstall(
  storage: SecureStorage,
  { files, preferences }: Pick<Device, 'files' | 'preferences'>,
): Promise<void> {
  if (preferences.getKeys().size > 0) {
    return;
  }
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
