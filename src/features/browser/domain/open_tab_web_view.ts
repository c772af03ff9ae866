import type { DappChain } from '#/features/dapps/frame/dapp_chain';
import type { WebView, WebViews, WebWindow } from '#/platform/web_views/web_views';
import { plainText } from '../data/plain_text';
import type { BrowserTab } from './browser_tab';
import type { BrowserTabsCubit } from './browser_tabs_cubit';
import { decideNavigation } from './decide_navigation';
import type { PagePrompts } from './page_prompts';

/** Pages may call themselves anything, of any length. */
const longestTitle = 200;

/** Else the browser would end the page, and leave an empty tab. */
const closingScript = "window.close = () => void callHandler('closeTab');";

interface TabParts {
  readonly webViews: WebViews;
  readonly tabs: BrowserTabsCubit;
  readonly prompts: PagePrompts;
  /** That of the open wallet; null where pages find none. */
  readonly dapps: DappChain | null;
}

/** The web view of a tab, or of a window that is to be one. It tells the tab what it shows, whatever is on the screen. */
export function openTabWebView(tab: BrowserTab, parts: TabParts, window?: WebWindow): WebView {
  const { webViews, tabs, prompts, dapps } = parts;
  const { id, initialUrl, keepAlive, openerId } = tab;
  const binding = dapps?.bindTab(tab);
  let hasPage = false;
  const options: Parameters<WebWindow['show']>[0] = {
    onState({ url, site, title, ...state }) {
      const isBlank = url.startsWith('about:');
      if (state.failure && isBlank) {
        tabs.returnToOpener(tab); // What its opener had filled it with comes never again.
        return;
      }
      // The one on the screen may have ended all others. It says so, and people decide.
      if (state.failure?.kind === 'ended' && tabs.state.activeId !== id) {
        keepAlive.returnWhenShown();
        return;
      }
      // Before the first page there is no address yet.
      hasPage ||= url !== '' && !isBlank;
      const address = isBlank ? (site ?? '') : url || undefined;
      tabs.update(id, { ...state, url: address, title: plainText(title.slice(0, longestTitle)) });
    },
    mayOpen(url, isMainFrame, isForm) {
      const { activeId, tabs: open } = tabs.state;
      const isLink = isMainFrame && !isForm && !hasPage && window?.site === null;
      const isSame = (other: BrowserTab) => other.id !== id && other.initialUrl !== '' && other.url === url;
      if (isLink && activeId === id && open.some(isSame)) {
        tabs.closeTab(id);
        tabs.open(url, openerId); // People have its page already.
        return false;
      }
      const decision = decideNavigation(url, isMainFrame);
      if (decision === 'launchExternal') {
        prompts.prompter?.openExternally(id, url);
        if (window && !hasPage) {
          tabs.returnToOpener(tab); // It is empty, or the browser has put a page of its own there.
        }
      }
      return decision === 'allow';
    },
    mayRepeat: async () => prompts.prompter?.askToRepeat(id) ?? false,
    async onFile() {
      const isFilled = hasPage || (await view.evaluate('document.body?.hasChildNodes()').catch(() => false));
      prompts.prompter?.tellNotOpened(id, !isFilled);
      if (!isFilled) {
        tabs.returnToOpener(tab); // An empty tab is nothing to stay for.
      }
    },
    onFilesTooLarge: () => prompts.prompter?.tellFilesTooLarge(id),
    onNewWindow(url) {
      // Some come late, and must not take the place of what people have gone to meanwhile, or come back to.
      if (prompts.prompter && tabs.state.activeId === id) {
        tabs.open(url, id);
      }
    },
    onWindow(window) {
      const { active } = tabs.state;
      if (window.isWanted && prompts.prompter && active?.id === id) {
        const opened = active.openWindow(window);
        opened.keepAlive.show(() => openTabWebView(opened, parts, window));
        tabs.add(opened);
      }
    },
    onFront() {
      const { active } = tabs.state;
      if (prompts.prompter && (active?.id === openerId || active?.openerId === id)) {
        tabs.activate(id);
      }
    },
    onClosed: () => tabs.returnToOpener(tab),
    onDialog: async (dialog) => prompts.prompter?.showDialog(id, dialog) ?? null,
    onList: async (list) => prompts.prompter?.showList(id, list) ?? null,
  };
  const scripts = [closingScript, ...(binding?.userScripts ?? [])];
  const view = window?.show(options) ?? webViews.open({ ...options, url: initialUrl, scripts });
  view.handle('closeTab', async (_, { isMainFrame }) => {
    // What people have opened themselves, only they close.
    if (openerId !== null && isMainFrame) {
      tabs.returnToOpener(tab);
    }
    return '';
  });
  if (binding) {
    binding.attach(view);
    keepAlive.onDispose = () => binding.detach();
  }
  return view;
}
