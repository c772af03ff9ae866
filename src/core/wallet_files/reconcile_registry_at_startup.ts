import { AppConstants } from '#/config/app_constants';
import type { FileSystem } from '#/platform/files/file_system';
import { CoinType } from '../coins/coin_type';
import { SecureStorageUnavailableException } from '../error/exceptions';
import { firstWalletName } from '../registry/default_wallet_name';
import { WalletRecord } from '../registry/wallet_record';
import type { WalletRegistry } from '../registry/wallet_registry';
import type { SecureStorage } from '../storage/secure_storage';
import { AppLogger } from '../utils/logger';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { isWalletGone } from './is_wallet_gone';
import { reconcileWalletCredentials } from './reconcile_wallet_credentials';

interface WalletStores {
  readonly isRealProfile: boolean;
  /** Of the loaded profile. */
  readonly registry: WalletRegistry;
  readonly storage: SecureStorage;
  readonly files: FileSystem;
}

/** Makes the loaded profile's list of wallets, their credentials and their files agree again. */
export async function reconcileRegistryAtStartup(stores: WalletStores): Promise<void> {
  const hasUnreadableWallets = stores.isRealProfile && (await importWalletsFromBeforeRegistry(stores));
  await dropWalletsWithoutCredentials(stores);
  if (stores.isRealProfile && !hasUnreadableWallets && !stores.registry.mayHaveWallets) {
    await forgetPinWithoutWallets(stores);
  }
}

/** Answers whether there may be more of them, whose credentials could not be read. */
async function importWalletsFromBeforeRegistry(stores: WalletStores): Promise<boolean> {
  const { registry } = stores;
  let areSomeUnreadable = false;
  for (const coin of CoinType.values) {
    const id = AppConstants.realWalletIdFor(coin);
    const hasCredentials = await reconciledCredentials(stores, id);
    areSomeUnreadable ||= hasCredentials === null;
    if (hasCredentials) {
      const displayName = firstWalletName(coin);
      await registry.importLegacy(new WalletRecord({ id, coin, displayName, createdAt: 0 }));
    }
  }
  return areSomeUnreadable;
}

async function dropWalletsWithoutCredentials(stores: WalletStores): Promise<void> {
  const { registry } = stores;
  for (const { id } of registry.all) {
    if ((await reconciledCredentials(stores, id)) === false) {
      await registry.remove(id);
      AppLogger.w(`Registry: dropped "${id}" — no stored credentials.`);
    }
  }
}

/** Whether the wallet has credentials after those of a missing wallet were deleted. Null: can't be told now. */
async function reconciledCredentials({ storage, files }: WalletStores, id: string): Promise<boolean | null> {
  await reconcileWalletCredentials(storage, files, id);
  try {
    return (await storage.readWalletFilePath(id)) !== null;
  } catch (error) {
    if (error instanceof SecureStorageUnavailableException) {
      AppLogger.w(`Registry: left "${id}" as it is — secure storage could not be read.`);
      return null;
    }
    throw error;
  }
}

/** An app PIN that outlived its wallets, as after a reinstall, would stand in the way of the new ones. */
async function forgetPinWithoutWallets({ storage, files }: WalletStores): Promise<void> {
  const oldestWalletId = 'primary';
  try {
    if (
      (await storage.hasPin('primary')) &&
      (await isWalletGone(files, defaultWalletFilePath(files, oldestWalletId)))
    ) {
      await storage.deleteWalletCredentials(oldestWalletId);
      AppLogger.w('Registry: no wallets; cleared the app PIN that was left.');
    }
  } catch (error) {
    AppLogger.w(`Registry: the app PIN stays as it is: ${error}`);
  }
}
