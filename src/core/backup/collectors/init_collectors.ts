/*
 * Registers the set of backup collectors with the service locator, together with the contact,
 * note, swap history and browser services that it draws on. The set itself is put together from
 * the app's stores when it is first asked for.
 */
import { sl } from '#/toolkit/locator';
import { assetOrderServiceToken } from '../../assets/asset_order_service';
import { assetRegistryToken } from '../../assets/asset_registry';
import { assetVisibilityServiceToken } from '../../assets/asset_visibility_service';
import { userTokenStoreToken } from '../../assets/user_token_store';
import { browserBookmarkStoresToken } from '../../browser/browser_bookmark_stores';
import { initBrowserStores } from '../../browser/init_browser_stores';
import { contactsLocalDataSourceToken } from '../../contacts/contacts_local_data_source';
import { initContactServices } from '../../contacts/init_contact_services';
import { sentRecipientsDataSourceToken } from '../../database/sent_recipients_data_source';
import { nodeSelectionServiceToken } from '../../nodes/node_selection_service';
import { initNoteServices } from '../../notes/init_note_services';
import { notesLocalDataSourceToken } from '../../notes/notes_local_data_source';
import { preferencesToken } from '../../profile/profile_preferences';
import { walletRegistryToken } from '../../registry/wallet_registry';
import { restoredDataToken } from '../../storage/restored_data';
import { initSwapHistory } from '../../swaps/init_swap_history';
import { swapHistoryStoreToken } from '../../swaps/swap_history_store';
import { CollectorSet, collectorSetToken } from './collector_set';

/** Needs the services that come with the first page. */
export function initCollectors(): void {
  // registerOnce takes the initialiser itself, not its result, so that naming the same one
  // elsewhere doesn't set its services up twice.
  sl.registerOnce(initContactServices);
  sl.registerOnce(initNoteServices);
  sl.registerOnce(initSwapHistory);
  sl.registerOnce(initBrowserStores);
  // The lookups stand inside the factory, so registering reads no store. By the first request for
  // the set, the tokens named below must all be registered, preferences and the wallet registry
  // included. As a singleton, the set then keeps the stores it was given.
  sl.registerLazySingleton(collectorSetToken, () =>
    CollectorSet.fromStores({
      contacts: sl.get(contactsLocalDataSourceToken),
      notes: sl.get(notesLocalDataSourceToken),
      recipients: sl.get(sentRecipientsDataSourceToken),
      nodes: sl.get(nodeSelectionServiceToken),
      tokens: sl.get(userTokenStoreToken),
      assets: sl.get(assetRegistryToken),
      visibility: sl.get(assetVisibilityServiceToken),
      orders: sl.get(assetOrderServiceToken),
      swaps: sl.get(swapHistoryStoreToken),
      bookmarks: sl.get(browserBookmarkStoresToken),
      preferences: sl.get(preferencesToken),
      registry: sl.get(walletRegistryToken),
      restored: sl.get(restoredDataToken),
    }),
  );
}
