/*
 * Shows the active tab and ties it to the router, the bookmarks and the wallet's session. On
 * arrival it opens the address from the route, and it leaves as soon as no tab is open. Taps go to
 * the view that `active.keepAlive` holds or to `useBrowserActions`. Requests from the pages go
 * through the prompter installed here, which also consumes the touches that `TabSurface` reports.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import type { DappChain } from '#/features/dapps/frame/dapp_chain';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import { browserBookmarksCubitToken } from '../../domain/browser_bookmarks_cubit';
import type { BrowserTab } from '../../domain/browser_tab';
import { browserTabsCubitToken } from '../../domain/browser_tabs_cubit';
import { openTabWebView } from '../../domain/open_tab_web_view';
import { pagePromptsToken } from '../../domain/page_prompts';
import { BrowserView } from './browser_view';
import { leaveBrowser } from './leave_browser';
import { pagePrompterFor } from './page_prompter_for';
import { TabSurface } from './tab_surface';
import { useBrowserActions } from './use_browser_actions';
import { useDappChain } from './use_dapp_chain';

export { initBrowserDependencies as register } from '../../injection_container';

/** The open tabs, one of them on the screen. Without a tab there is nothing to stay for. */
export default function BrowserViewPage({ location }: RouteMatch) {
  const router = useRouter();
  const route = useRoute();
  const tabs = sl.get(browserTabsCubitToken);
  const state = useBlocState(tabs, (state) => state);
  const isThere = useListenable(router, ({ routes }) => routes.includes(route));
  // The last state that had a tab while this route was still there. Without it `active` would be
  // missing after the last tab closes, and the screen would be blank while it leaves.
  const shown = useRef(state);
  // On its way out the screen stays as it was, whatever the next one shows.
  if (isThere && !state.isEmpty) {
    shown.current = state;
  }
  const { active, tabs: open } = shown.current;
  const bookmarks = sl.get(browserBookmarksCubitToken);
  const isBookmarked = useBlocState(bookmarks, () => !!active && bookmarks.lookup(active.url) !== null);
  const actions = useBrowserActions();
  const page = useRef<HTMLDivElement>(null);
  const isTouched = useRef(false);

  // The address is opened before the check, so an empty list of tabs is a reason to leave only if
  // the route brought none.
  const start = useEffectEvent(() => {
    const url = location.query.get('url');
    if (url) {
      tabs.open(url);
    }
    if (tabs.state.isEmpty) {
      leaveBrowser(router, route);
    }
  });
  useEffect(() => {
    start();
  }, []);
  // Covers tabs that close later; `start` covers a list that is empty on arrival.
  useBlocListener(tabs, ({ isEmpty }) => {
    if (isEmpty) {
      leaveBrowser(router, route);
    }
  });
  // Effect events reach the latest `actions` without being dependencies, so a render doesn't
  // install the prompter anew.
  const openExternally = useEffectEvent((url: string) => void actions.openExternally(url));
  const notify = useEffectEvent((message: string) => actions.notify(message));
  useEffect(() => {
    // Reads and clears in one step: after one touch the first call gives `true` and the next
    // `false`.
    const takeTouch = () => {
      const wasTouched = isTouched.current;
      isTouched.current = false;
      return wasTouched;
    };
    const prompter = pagePrompterFor({
      router,
      route,
      tabs,
      openExternally: (url) => openExternally(url),
      notify: (message) => notify(message),
      takeTouch,
    });
    return sl.get(pagePromptsToken).install(prompter);
  }, [router, route, tabs]);
  // Read once, when the screen is mounted; later renders keep this coin.
  const [coin] = useState(() => sl.get(walletSessionManagerToken).wallet?.coin ?? null);
  // While this is `undefined` no `TabSurface` is mounted, but `null` is passed on to `openView`.
  const dapps = useDappChain(coin, tabs);
  const view = active?.keepAlive.view;
  // Without a connection the pages are covered, and nobody would see which one is next.
  const isOffline = useListenable(sl.get(connectivityMonitorToken), ({ isOffline }) => isOffline);
  // An opener that has been closed meanwhile doesn't count.
  const hasOpener = open.some(({ id }) => id === active?.openerId);
  // `true` lets the route go. With a connection, the page's own history comes first, then the tab
  // that opened this one, and only then is the screen left.
  usePopScope(isOffline || !(active?.canGoBack || hasOpener), () => {
    if (active?.canGoBack) {
      view?.goBack();
    } else if (active) {
      tabs.returnToOpener(active);
    }
  });

  const openView = (tab: BrowserTab, chain: DappChain | null) =>
    openTabWebView(tab, {
      webViews: sl.get(deviceToken).webViews,
      tabs,
      prompts: sl.get(pagePromptsToken),
      dapps: chain,
    });
  const withView = (act: (view: Element) => void) => page.current && act(page.current);
  return (
    active && (
      <div ref={page} style={{ height: '100%' }}>
        <BrowserView
          tab={active}
          openTabs={open.length}
          isBookmarked={isBookmarked}
          onLeave={actions.leave}
          onAddress={() => void actions.goToAddress(active)}
          onTabs={() => void actions.openTabs()}
          onBack={() => active.keepAlive.view?.goBack()}
          onForward={() => active.keepAlive.view?.goForward()}
          onReload={() => active.keepAlive.view?.reload()}
          onStop={() => active.keepAlive.view?.stop()}
          onBookmark={() => void actions.toggleBookmark(active)}
          onMenu={() => withView((view) => void actions.openMenu(active, view))}
        >
          {dapps !== undefined && (
            <TabSurface
              tab={active}
              open={(tab) => openView(tab, dapps)}
              onTouch={() => {
                // A ref, so a touch causes no render; it stays set until `takeTouch` is called.
                isTouched.current = true;
              }}
            />
          )}
        </BrowserView>
      </div>
    )
  );
}
