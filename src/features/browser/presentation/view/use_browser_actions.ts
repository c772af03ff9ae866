/*
 * Gives the browser page the handlers for its buttons and its menu. A handler typically opens a
 * sheet or a confirmation on the router, waits for the choice, checks that the browser's route is
 * still there, and then changes the tabs or bookmarks cubit. Results are told through notify,
 * which the caller gets too. The cubits hold the state; the hook keeps none of its own.
 */
import { BrowserUrl } from '#/core/browser/browser_url';
import { copyToClipboard } from '#/core/sharing/copy_to_clipboard';
import { openLink } from '#/core/sharing/open_link';
import { shareText } from '#/core/sharing/share_text';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { BrowserMessages } from '#/l10n/browser_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { type SnackBarOptions, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import type { BookmarkMetadata } from '../../data/bookmark_metadata';
import { readLivePageMetadata } from '../../data/read_live_page_metadata';
import { browserBookmarksCubitToken } from '../../domain/browser_bookmarks_cubit';
import type { BrowserTab } from '../../domain/browser_tab';
import { browserTabsCubitToken } from '../../domain/browser_tabs_cubit';
import { showBrowserBookmarkSheet } from '../sheets/show_browser_bookmark_sheet';
import { showBrowserGoToSheet } from '../sheets/show_browser_go_to_sheet';
import { type BrowserMenuAction, showBrowserMenuSheet } from '../sheets/show_browser_menu_sheet';
import { showBrowserTabsSheet } from '../sheets/show_browser_tabs_sheet';

/** Time to think again about a bookmark that was removed. */
const undoMs = 10_000;

/** What the buttons around a page do. Whatever waits for the user looks again whether the page is still there. */
export function useBrowserActions() {
  const router = useRouter();
  const route = useRoute();
  const tabs = sl.get(browserTabsCubitToken);
  const bookmarks = sl.get(browserBookmarksCubitToken);
  // Looks through the whole stack and not just at its top, since the page still counts as there
  // while a sheet lies above it.
  const isThere = () => router.routes.includes(route);
  const leave = () => route.close();
  // The message outlives the page, so that a removed bookmark can still be brought back from the list.
  const notify = (message: string, options?: SnackBarOptions) => {
    // Work that ends after the user has left the browser says nothing on the screen that came
    // next.
    if (isThere()) {
      sl.get(snackBarsToken).replace(message, options);
    }
  };

  const openExternally = async (url: string) => {
    // A failure comes through the callback, for the log, and the result tells whether the link was
    // opened. Only the type of the error is logged.
    const isOpen = await openLink(url, (error) =>
      // The address may hold what a site knows about its visitor.
      AppLogger.e(`Browser: failed to hand off a link (${errorType(error)})`),
    );
    if (!isOpen) {
      notify(BrowserMessages.linkNotOpened);
    }
  };

  const copyLink = async (view: Element, url: string) => {
    // A refused clipboard is only logged. Catching it here matters because the menu doesn't wait
    // for this promise, so a rejection would go unhandled.
    try {
      await copyToClipboard(view, url, BrowserMessages.linkCopied);
    } catch (error) {
      AppLogger.w(`Clipboard: nothing copied (${errorType(error)}).`);
    }
  };

  // Keyed by the whole union, so a new menu action doesn't compile until it has an entry here. The
  // entry newTab just leaves the page.
  const menu: Readonly<Record<BrowserMenuAction, (tab: BrowserTab, view: Element) => void>> = {
    newTab: leave,
    share: ({ url }, view) => void shareText(url, view),
    copyLink: ({ url }, view) => void copyLink(view, url),
    openExternally: ({ url }) => void openExternally(url),
    closeTab: ({ id }) => tabs.closeTab(id),
  };

  /** The page on the screen tells more than a second visit without its user. */
  const metadataOf = async ({ id }: BrowserTab, url: string): Promise<BookmarkMetadata> => {
    // Looked up again by id, because the tab may have moved to another page or been closed while
    // the sheet was open.
    const tab = tabs.state.tabs.find((tab) => tab.id === id);
    const view = tab?.keepAlive.view;
    // The live page is asked only if it is at the very address being saved. If the user types
    // another address into the sheet, the metadata is loaded for that one instead.
    const isShown = tab !== undefined && BrowserUrl.normalize(tab.url)?.href === url;
    const live = view && isShown ? await readLivePageMetadata((script) => view.evaluate(script), url) : null;
    // Also reached when the live page yields null.
    return live ?? bookmarks.loadMetadata(url);
  };

  const bookmark = async (tab: BrowserTab) => {
    const draft = await showBrowserBookmarkSheet(router, {
      load: (url) => metadataOf(tab, url),
      initialUrl: tab.url,
      initialName: bookmarks.curatedFor(tab.url)?.name ?? tab.title,
      curatedFor: (url) => bookmarks.curatedFor(url),
    });
    // The order matters: add runs only with a draft and a page that is still there, and "saved" is
    // told only if add accepts it.
    if (draft && isThere() && bookmarks.add(draft.name, draft.url, draft.metadata ?? undefined)) {
      notify(BrowserMessages.saved);
    }
  };

  const removeBookmark = async (tab: BrowserTab) => {
    const saved = bookmarks.lookup(tab.url);
    if (!saved) {
      return;
    }
    const isConfirmed = await showAppConfirm(router, {
      title: BrowserMessages.removeTitle,
      message: BrowserMessages.xBrowserRemoveConfirmBody(saved.name),
      cancelLabel: BrowserMessages.cancel,
      cancelKey: 'browser_unbookmark_cancel',
      confirmLabel: BrowserMessages.remove,
      confirmKey: 'browser_unbookmark_confirm',
      destructive: true,
    });
    if (isConfirmed && isThere()) {
      // remove hands back the function that undoes it, which the message offers as its action for
      // ten seconds.
      const undo = bookmarks.remove(saved);
      notify(BrowserMessages.xBrowserRemoved(saved.name), {
        durationMs: undoMs,
        action: { label: BrowserMessages.undo, onPressed: undo },
      });
    }
  };

  return {
    leave,
    openExternally,
    notify,
    async openMenu(tab: BrowserTab, view: Element) {
      const action = await showBrowserMenuSheet(router, tab.displayTitle);
      if (action && isThere()) {
        menu[action](tab, view);
      }
    },
    async openTabs() {
      // A truthy result from the tabs sheet closes the browser page as well; otherwise the user
      // stays on it.
      if ((await showBrowserTabsSheet(router, tabs)) && isThere()) {
        leave();
      }
    },
    async goToAddress(tab: BrowserTab) {
      const url = await showBrowserGoToSheet(router, tab.url);
      if (url && isThere()) {
        tabs.goTo(tab.id, url);
      }
    },
    // Decided at the moment of the press from the tab's current address, not from what the button
    // showed.
    toggleBookmark: (tab: BrowserTab) => (bookmarks.lookup(tab.url) ? removeBookmark(tab) : bookmark(tab)),
  };
}
