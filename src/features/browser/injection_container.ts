/*
 * Registers what the browser feature takes from the locator: its stores, what web apps need, the
 * bookmarks, the open tabs and the prompts of pages. The factories look up their parts when they
 * run, so these may be registered later. The device is the exception: it is fetched at once and
 * must be there before this is called.
 */
import { browserBookmarkStoresToken } from '#/core/browser/browser_bookmark_stores';
import { initBrowserStores } from '#/core/browser/init_browser_stores';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { restoredDataToken } from '#/core/storage/restored_data';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { initDappDependencies } from '#/features/dapps/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { BookmarkMetadataFetcher, bookmarkMetadataFetcherToken } from './data/bookmark_metadata_fetcher';
import { BrowserBookmarksCubit, browserBookmarksCubitToken } from './domain/browser_bookmarks_cubit';
import { BrowserTabsCubit, browserTabsCubitToken } from './domain/browser_tabs_cubit';
import { PagePrompts, pagePromptsToken } from './domain/page_prompts';

export function initBrowserDependencies(): void {
  const device = sl.get(deviceToken);
  sl.registerOnce(initBrowserStores);
  sl.registerOnce(initDappDependencies);
  sl.registerLazySingleton(bookmarkMetadataFetcherToken, () => new BookmarkMetadataFetcher(device.http));
  sl.registerLazySingleton(
    browserBookmarksCubitToken,
    () =>
      new BrowserBookmarksCubit({
        stores: sl.get(browserBookmarkStoresToken),
        session: sl.get(walletSessionManagerToken),
        fetcher: sl.get(bookmarkMetadataFetcherToken),
        restored: sl.get(restoredDataToken),
        losses: sl.get(storageLossesToken),
        clock: device.clock,
      }),
  );
  // The cubit notes the wallet id of the session when it is built and compares later ones with
  // that. A wallet change before then needs no answer, as there are no tabs yet.
  sl.registerLazySingleton(
    browserTabsCubitToken,
    () => new BrowserTabsCubit(sl.get(walletSessionManagerToken)),
  );
  sl.registerLazySingleton(pagePromptsToken, () => new PagePrompts());
}
