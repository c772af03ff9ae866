/*
 * Gathers the services of one upgrade from the locator, which must hold them before the call, and
 * runs it with two purges that each take a wallet id. The first clears what the purger covers, the
 * second the swap history as the real profile sees it.
 */
import { appDatabaseToken } from './core/database/app_database';
import { ProfileId } from './core/profile/profile_id';
import { type ProfilePreferences, profilePreferencesToken } from './core/profile/profile_preferences';
import { profileVaultToken } from './core/profile/profile_vault';
import { WalletDataPurger } from './core/registry/wallet_data_purger';
import { secureStorageToken } from './core/storage/secure_storage';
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
      (walletId) => forgetSwaps(preferences.view(ProfileId.real), walletId),
    ],
  }).run();
}

/** Every first start comes here, and hardly any has a history. */
async function forgetSwaps(preferences: ProfilePreferences, walletId: string): Promise<void> {
  // With null or an empty text the purge ends here, so the store's module is imported only when
  // there is something to clear.
  if (preferences.getString('swap_history_v1')) {
    const { SwapHistoryStore } = await import('./core/swaps/swap_history_store');
    await new SwapHistoryStore(preferences).clear(walletId);
  }
}
