/*
 * Joins the browser's start view to the cubits of bookmarks and tabs, to the router and to the
 * device. An address goes to the tabs first, and only one they accept leads to the page's route.
 * Adding, editing and removing run through sheets. The wallet or the list can change while a sheet
 * is open, so its answer is checked against the present state before anything is written.
 */
import { useEffect, useRef } from 'react';
import type { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { AppRoutes } from '#/core/navigation/app_routes';
import { BrowserMessages } from '#/l10n/browser_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useIsTopRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { type BrowserBookmarksCubit, browserBookmarksCubitToken } from '../../domain/browser_bookmarks_cubit';
import { browserTabsCubitToken } from '../../domain/browser_tabs_cubit';
import { showBrowserBookmarkSheet } from '../sheets/show_browser_bookmark_sheet';
import { showBrowserCardActions } from '../sheets/show_browser_card_actions';
import { BrowserStartView } from './browser_start_view';

export { initBrowserDependencies as register } from '../../injection_container';

export default function BrowserStartPage() {
  const router = useRouter();
  const tabs = sl.get(browserTabsCubitToken);
  const openTabs = useBlocState(tabs, ({ tabs }) => tabs.length);
  // The tab that opens now would push the cards down before its page covers them.
  const seenTabs = useRef(openTabs);
  // While another route lies on top, the ref keeps the count last seen here. With 2 tabs and a
  // third one opened, the view is still given 2, and gets 3 when this page is on top again.
  if (useIsTopRoute()) {
    seenTabs.current = openTabs;
  }
  const holder = sl.get(browserBookmarksCubitToken);
  const { coin, bookmarks } = useBlocState(holder, (state) => state);
  // This depends on the cubit and not on its state, so a change of the bookmarks does not start it
  // again.
  useEffect(() => {
    holder.fillMissingMetadata();
  }, [holder]);
  const open = (address: string): boolean => {
    // Null means that the tabs did not take the address. Nothing is pushed then, and the false
    // that is returned makes the view show its error.
    const isOpen = tabs.open(address) !== null;
    if (isOpen) {
      void router.push(AppRoutes.browserViewFor(address));
    }
    return isOpen;
  };
  return (
    <BrowserStartView
      coin={coin}
      bookmarks={bookmarks}
      openTabs={seenTabs.current}
      // A page takes longest to come where none was open before.
      onReach={() => sl.get(deviceToken).webViews.prepare()}
      onOpen={open}
      onResume={() => void router.push('/browser/view')}
      onAdd={() => void add(router, holder)}
      onHold={(bookmark) => void editOrRemove(router, holder, bookmark)}
      onLift={() => sl.get(hapticsControllerToken).selection()}
      onArrange={(order) => holder.arrange(order)}
      onBack={() => router.go('/')}
    />
  );
}

async function add(router: Router, bookmarks: BrowserBookmarksCubit): Promise<void> {
  // The coin is kept from before the sheet opens. Without the comparison below, a draft begun for
  // one chain could land among the bookmarks of another.
  const { coin } = bookmarks.state;
  const draft = await showBrowserBookmarkSheet(router, {
    load: (url) => bookmarks.loadMetadata(url),
    curatedFor: (url) => bookmarks.curatedFor(url),
  });
  // Another wallet may have opened meanwhile.
  if (draft && bookmarks.state.coin === coin) {
    // The draft says null where it has no metadata, while an argument left out is undefined.
    bookmarks.add(draft.name, draft.url, draft.metadata ?? undefined);
  }
}

async function editOrRemove(
  router: Router,
  bookmarks: BrowserBookmarksCubit,
  bookmark: BrowserBookmark,
): Promise<void> {
  // This is a function because it has to be asked after each sheet, against the state of that
  // moment. It compares ids, as the bookmark held here may no longer be the same object as the one
  // in the list.
  const isStillThere = () => bookmarks.state.bookmarks.some(({ id }) => id === bookmark.id);
  const action = await showBrowserCardActions(router, bookmark);
  // If the bookmark is gone by now, there is neither a removal nor a message about one.
  if (action === 'remove' && isStillThere()) {
    bookmarks.remove(bookmark);
    sl.get(snackBarsToken).replace(BrowserMessages.xBrowserRemoved(bookmark.name));
  }
  // This ends the removal handled above as well as a sheet closed without a choice.
  if (action !== 'edit') {
    return;
  }
  const draft = await showBrowserBookmarkSheet(router, {
    load: (url) => bookmarks.loadMetadata(url),
    initial: bookmark,
  });
  if (draft && isStillThere()) {
    const { metadata, name, url } = draft;
    // Description and icon come as a pair, from the new metadata or, without it, from the bookmark
    // as it was. They are not mixed field by field.
    const { description, iconUrl } = metadata ?? bookmark;
    bookmarks.edit(bookmark.copyWith({ name, url, description, iconUrl }));
  }
}
