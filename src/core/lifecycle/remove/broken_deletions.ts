import type { FileSystem } from '#/platform/files/file_system';
import { forgetGrants } from '../../dapps/dapp_permission_store';
import type { AppPreferences } from '../../preferences/stored_keys';
import type { WalletRegistry } from '../../registry/wallet_registry';
import type { SecureStorage } from '../../storage/secure_storage';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { walletFileExists } from '../../wallet_files/wallet_file_exists';
import { eraseWallet } from './erase_wallet';

const noted = 'deletion_begun_';

/** Goes with all else that is stored about the wallet. */
export function noteDeletion(preferences: AppPreferences, walletId: string): Promise<void> {
  return preferences.setBool(`${noted}${walletId}`, true);
}

export function forgetDeletion(preferences: AppPreferences, walletId: string): Promise<void> {
  return preferences.remove(`${noted}${walletId}`);
}

interface DeletionStores {
  /** Of one profile, like the list. */
  readonly preferences: AppPreferences;
  readonly registry: WalletRegistry;
  readonly files: FileSystem;
  readonly storage: SecureStorage;
}

/**
 * Ends what broke off after the user had deleted a wallet, or it would look like one that lost its files. A wallet that can
 * still be opened stays: nothing was taken from it. Answers the ids about which something may still be stored.
 */
export async function endBrokenDeletions(stores: DeletionStores): Promise<readonly string[]> {
  const { files, preferences, registry } = stores;
  const ids = [...preferences.getKeys()]
    .filter((key) => key.startsWith(noted))
    .map((key) => key.slice(noted.length));
  const gone: string[] = [];
  for (const id of ids) {
    try {
      if (await walletFileExists(files, id)) {
        await forgetDeletion(preferences, id);
        continue;
      }
      await eraseWallet(stores, id);
      await forgetGrants(preferences, registry.byId(id)?.receiveAddress ?? null);
      await registry.remove(id);
      gone.push(id);
      AppLogger.i(`Registry: ended the deletion of "${id}".`);
    } catch (error) {
      AppLogger.w(`Registry: the deletion of "${id}" did not end (${errorType(error)}).`);
    }
  }
  return gone;
}
