import { AppConstants } from './config/app_constants';
import { CoinType } from './core/coins/coin_type';
import { SecureStorageUnavailableException } from './core/error/exceptions';
import { activeProfileToken } from './core/profile/active_profile';
import { activeZanoRestorePending } from './core/registry/active_zano_restore_pending';
import { type WalletRegistry, walletRegistryToken } from './core/registry/wallet_registry';
import { type SecureStorage, secureStorageToken } from './core/storage/secure_storage';
import { AppLogger } from './core/utils/logger';
import { reconcileWalletCredentials } from './core/wallet_files/reconcile_wallet_credentials';
import { walletFileExists } from './core/wallet_files/wallet_file_exists';
import { deviceToken } from './platform/device';
import type { FileSystem } from './platform/files/file_system';
import { sl } from './toolkit/locator';

/** Where the app begins. A decoy always asks for a PIN: an empty one must look like a wallet that is locked. */
export async function resolveAppEntry(): Promise<string> {
  const hasWallet =
    sl.get(activeProfileToken).isDecoy ||
    (await walletExists(sl.get(secureStorageToken), sl.get(walletRegistryToken), sl.get(deviceToken).files));
  return hasWallet && !activeZanoRestorePending() ? '/unlock' : '/onboarding';
}

export async function walletExists(
  storage: SecureStorage,
  registry: WalletRegistry,
  files: FileSystem,
): Promise<boolean> {
  let exists = false;
  // To the end in any case: each look also removes credentials whose wallet is gone.
  for (const id of candidateWalletIds(registry)) {
    await reconcileWalletCredentials(storage, files, id);
    exists = (await hasCredentials(storage, files, id)) || exists;
  }
  return exists;
}

/** The ids of wallets that may have credentials: those from before the registry first. */
export function candidateWalletIds(registry: WalletRegistry): ReadonlySet<string> {
  return new Set([
    ...CoinType.values.map((coin) => AppConstants.realWalletIdFor(coin)),
    ...registry.all.map(({ id }) => id),
  ]);
}

async function hasCredentials(storage: SecureStorage, files: FileSystem, id: string): Promise<boolean> {
  try {
    return (await storage.readWalletFilePath(id)) !== null;
  } catch (error) {
    if (error instanceof SecureStorageUnavailableException) {
      return mayHaveWalletFile(files, id);
    }
    throw error;
  }
}

/** True in doubt: onboarding would offer a new start beside wallets that are there. */
async function mayHaveWalletFile(files: FileSystem, id: string): Promise<boolean> {
  try {
    return await walletFileExists(files, id);
  } catch (error) {
    AppLogger.w(`The file of wallet "${id}" could not be looked for: ${error}`);
    return true;
  }
}
