import type { FileSystem } from '#/platform/files/file_system';
import type { SecureStorage } from '../storage/secure_storage';
import { AppLogger } from '../utils/logger';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { isWalletGone } from './is_wallet_gone';

/**
 * Deletes the stored password of a wallet whose files are gone, as after a reinstall, so that nobody is asked to
 * unlock it. Never fails: at any doubt the password stays, because there is no other copy.
 */
export async function reconcileWalletCredentials(
  storage: SecureStorage,
  files: FileSystem,
  walletId: string,
): Promise<void> {
  try {
    const hasCredentials = (await storage.readWalletFilePath(walletId)) !== null;
    if (hasCredentials && (await isWalletGone(files, defaultWalletFilePath(files, walletId)))) {
      await storage.deleteWalletCredentials(walletId);
      AppLogger.w(
        `Wallet file for "${walletId}" is missing; cleared stale unlock credentials (likely a reinstall). Routing to onboarding.`,
      );
    }
  } catch (error) {
    AppLogger.e(`Credentials of wallet "${walletId}" could not be checked; left as they are.`, error);
  }
}
