import { sl } from '#/toolkit/locator';
import { preferencesToken } from '../profile/profile_preferences';
import { BrowserBookmarkStores, browserBookmarkStoresToken } from './browser_bookmark_stores';

export function initBrowserStores(): void {
  sl.registerLazySingleton(
    browserBookmarkStoresToken,
    () => new BrowserBookmarkStores(sl.get(preferencesToken)),
  );
}
