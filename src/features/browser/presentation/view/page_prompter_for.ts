import { BrowserUrl } from '#/core/browser/browser_url';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import type { BrowserTabsCubit } from '../../domain/browser_tabs_cubit';
import type { PagePrompter } from '../../domain/page_prompts';
import { showPageList } from '../sheets/show_page_list';
import { showPageDialog } from './show_page_dialog';

/** A tab that asks more often than this may not want to let go of its user, wherever its pages lead meanwhile. */
const patience = 2;

interface PrompterParts {
  readonly router: Router;
  /** The browser's own page. */
  readonly route: Route;
  readonly tabs: BrowserTabsCubit;
  readonly openExternally: (url: string) => void;
  readonly notify: (message: string) => void;
  /** Whether somebody has touched the page since this was last asked. */
  readonly takeTouch: () => boolean;
}

/** Only the page on the screen may ask, so that nobody takes its question for another's. */
export function pagePrompterFor({
  router,
  route,
  tabs,
  openExternally,
  notify,
  takeTouch,
}: PrompterParts): PagePrompter {
  let lastTab = '';
  let dialogs = 0;
  const pageOf = (tabId: string) => (tabs.state.activeId === tabId ? tabs.state.active : null);
  /** Above the wallet's own sheets nothing of a page may come: it would take what people type there. */
  const isInFront = () => router.routes.at(-1) === route;
  /** Resolves when people see the page again, or won't any more. */
  const comesToFront = async (ended: Promise<void>) => {
    const { promise, resolve } = Promise.withResolvers<void>();
    const look = () => (isInFront() || !router.routes.includes(route)) && resolve();
    const stopLooking = router.addListener(look);
    look();
    await Promise.race([promise, ended]);
    stopLooking();
  };
  return {
    async showDialog(tabId, dialog) {
      if (pageOf(tabId)) {
        await comesToFront(dialog.ended);
      }
      const url = isInFront() ? pageOf(tabId)?.url : undefined;
      if (url === undefined) {
        return null;
      }
      dialogs = tabId === lastTab ? dialogs + 1 : 1;
      lastTab = tabId;
      return showPageDialog(router, {
        site: BrowserUrl.hostOf(url),
        dialog,
        onCloseTab: dialogs > patience ? () => tabs.closeTab(tabId) : undefined,
      });
    },
    showList: async (tabId, list) => (pageOf(tabId) && isInFront() ? showPageList(router, list) : null),
    async askToRepeat(tabId) {
      const page = pageOf(tabId);
      return (
        page !== null &&
        isInFront() &&
        showAppConfirm(router, {
          title: BrowserMessages.repeatTitle,
          message: BrowserMessages.repeatBody(BrowserUrl.hostOf(page.url)),
          cancelLabel: BrowserMessages.cancel,
          cancelKey: 'browser_repeat_cancel',
          confirmLabel: BrowserMessages.repeat,
          confirmKey: 'browser_repeat_confirm',
          destructive: true,
        })
      );
    },
    tellNotOpened(tabId, isAwaited) {
      if (pageOf(tabId) && (isAwaited || takeTouch())) {
        notify(BrowserMessages.linkNotOpened);
      }
    },
    tellFilesTooLarge(tabId) {
      if (pageOf(tabId)) {
        notify(BrowserMessages.filesTooLarge);
      }
    },
    openExternally(tabId, url) {
      // Else a page could open one app after the other by itself.
      if (pageOf(tabId) && takeTouch()) {
        openExternally(url);
      }
    },
  };
}
