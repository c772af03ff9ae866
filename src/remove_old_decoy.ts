import { appDatabaseToken } from './core/database/app_database';
import { profilePreferencesToken } from './core/profile/profile_preferences';
import { profileVaultToken } from './core/profile/profile_vault';
import { WalletDataPurger } from './core/registry/wallet_data_purger';
import { secureStorageToken } from './core/storage/secure_storage';
import { SwapHistoryStore } from './core/swaps/swap_history_store';
import { DuressUpgrade } from './core/wallet_files/duress_upgrade';
import { deviceToken } from './platform/device';
import { sl } from './toolkit/locator';

/** The one-time upgrade, with all that the app keeps for a wallet. */
export default async function removeOldDecoy(): Promise<void> {
  const preferences = sl.get(profilePreferencesToken);
  const purger = new WalletDataPurger(preferences, sl.get(appDatabaseToken));
  await new DuressUpgrade({
    preferences,
    storage: sl.get(secureStorageToken),
    vault: sl.get(profileVaultToken),
    files: sl.get(deviceToken).files,
    purges: [
      (walletId) => purger.purge(walletId),
      (walletId) => new SwapHistoryStore(preferences).clear(walletId),
    ],
  }).run();
}
