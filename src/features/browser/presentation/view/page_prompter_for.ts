import { BrowserUrl } from '#/core/browser/browser_url';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Router } from '#/toolkit/navigation/router';
import type { BrowserTabsCubit } from '../../domain/browser_tabs_cubit';
import type { PagePrompter } from '../../domain/page_prompts';
import { showPageList } from '../sheets/show_page_list';
import { showPageDialog } from './show_page_dialog';

/** A tab that asks more often than this may not want to let go of its user, wherever its pages lead meanwhile. */
const patience = 2;

interface PrompterParts {
  readonly router: Router;
  readonly tabs: BrowserTabsCubit;
  readonly openExternally: (url: string) => void;
  readonly tellNotOpened: () => void;
  /** Whether somebody has touched the page since this was last asked. */
  readonly takeTouch: () => boolean;
}

/** Only the page on the screen may ask, so that nobody takes its question for another's. */
export function pagePrompterFor({
  router,
  tabs,
  openExternally,
  tellNotOpened,
  takeTouch,
}: PrompterParts): PagePrompter {
  let lastTab = '';
  let dialogs = 0;
  const pageOf = (tabId: string) => (tabs.state.activeId === tabId ? tabs.state.active : null);
  return {
    async showDialog(tabId, dialog) {
      const url = pageOf(tabId)?.url;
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
    showList: async (tabId, list) => (pageOf(tabId) ? showPageList(router, list) : null),
    async askToRepeat(tabId) {
      const page = pageOf(tabId);
      return (
        page !== null &&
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
    tellNotOpened(tabId) {
      if (pageOf(tabId) && takeTouch()) {
        tellNotOpened();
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
