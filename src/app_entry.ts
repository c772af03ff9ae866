import { AppConstants } from './config/app_constants';
import { CoinType } from './core/coins/coin_type';
import { SecureStorageUnavailableException } from './core/error/exceptions';
import { activeProfileToken } from './core/profile/active_profile';
import { activeZanoRestorePending } from './core/registry/active_zano_restore_pending';
import { type WalletRegistry, walletRegistryToken } from './core/registry/wallet_registry';
import { type SecureStorage, secureStorageToken } from './core/storage/secure_storage';
import { AppLogger } from './core/utils/logger';
import { walletsWithFile } from './core/wallet_files/wallet_traces';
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

/** Whether there is a wallet to unlock: its password is there. Where no password can be read, a file is enough. */
export async function walletExists(
  storage: SecureStorage,
  registry: WalletRegistry,
  files: FileSystem,
): Promise<boolean> {
  try {
    const { withPassword } = await storage.storedWallets();
    return [...candidateWalletIds(registry)].some((id) => withPassword.has(id));
  } catch (error) {
    if (error instanceof SecureStorageUnavailableException) {
      return mayHaveWalletFiles(files);
    }
    throw error;
  }
}

/** The ids of wallets that may have credentials: those from before the registry first. */
export function candidateWalletIds(registry: WalletRegistry): ReadonlySet<string> {
  return new Set([
    ...CoinType.values.map((coin) => AppConstants.realWalletIdFor(coin)),
    ...registry.all.map(({ id }) => id),
  ]);
}

/** True in doubt: onboarding would offer a new start beside wallets that are there. */
async function mayHaveWalletFiles(files: FileSystem): Promise<boolean> {
  try {
    return (await walletsWithFile(files)).size > 0;
  } catch (error) {
    AppLogger.w(`The files of wallets could not be looked for: ${error}`);
    return true;
  }
}
