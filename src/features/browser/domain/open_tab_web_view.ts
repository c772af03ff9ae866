import type { DappChain } from '#/features/dapps/frame/dapp_chain';
import type { WebView, WebViews } from '#/platform/web_views/web_views';
import { plainText } from '../data/plain_text';
import type { BrowserTab } from './browser_tab';
import type { BrowserTabsCubit } from './browser_tabs_cubit';
import { decideNavigation } from './decide_navigation';
import type { PagePrompts } from './page_prompts';

/** Pages may call themselves anything, of any length. */
const longestTitle = 200;

/** Else the browser would end the page, and leave an empty tab. */
const closingScript = "window.close = () => void callHandler('closeTab');";

/**
 * A new tab begins with an address alone, and what people send there with a form would be lost. So unless a frame of the page
 * takes the answer, it comes here. Forms that a script sends stay refused: many such pages go on at once, and would end it.
 */
const postingScript = `
  addEventListener('submit', ({ isTrusted, target: form, submitter, defaultPrevented }) => {
    if (!isTrusted || defaultPrevented) {
      return;
    }
    const isOfButton = submitter?.hasAttribute('formtarget');
    const ownTarget = isOfButton ? submitter.getAttribute('formtarget') : form.getAttribute('target');
    const target = ownTarget ?? document.querySelector('base[target]')?.getAttribute('target') ?? '';
    const method = submitter?.getAttribute('formmethod') ?? form.getAttribute('method');
    const frames = [...document.querySelectorAll('iframe, frame')];
    const staysHere = /^(_self|_top|_parent)?$/i.test(target) || frames.some(({ name }) => name === target);
    if (/^post$/i.test(method) && !staysHere) {
      (isOfButton ? submitter : form).setAttribute(isOfButton ? 'formtarget' : 'target', '_self');
    }
  });`;

interface TabParts {
  readonly webViews: WebViews;
  readonly tabs: BrowserTabsCubit;
  readonly prompts: PagePrompts;
  /** That of the open wallet; null where pages find none. */
  readonly dapps: DappChain | null;
}

/** The web view of a tab. It tells the tab what it shows, whatever is on the screen. */
export function openTabWebView(tab: BrowserTab, { webViews, tabs, prompts, dapps }: TabParts): WebView {
  const { id, initialUrl, keepAlive, openerId } = tab;
  const binding = dapps?.bindTab(tab);
  let hasPage = false;
  const view = webViews.open({
    url: initialUrl,
    scripts: [closingScript, postingScript, ...(binding?.userScripts ?? [])],
    onState({ url, title, ...state }) {
      // The one on the screen may have ended all others. It says so, and people decide.
      if (state.failure?.kind === 'ended' && tabs.state.activeId !== id) {
        keepAlive.returnWhenShown();
        return;
      }
      // Before the first page there is no address yet.
      hasPage ||= url !== '';
      tabs.update(id, { ...state, url: url || undefined, title: plainText(title.slice(0, longestTitle)) });
    },
    mayOpen(url, isMainFrame) {
      const decision = decideNavigation(url, isMainFrame);
      if (decision === 'launchExternal') {
        prompts.prompter?.openExternally(id, url);
      }
      return decision === 'allow';
    },
    mayRepeat: async () => prompts.prompter?.askToRepeat(id) ?? false,
    onFile() {
      prompts.prompter?.tellNotOpened(id, !hasPage);
      if (!hasPage) {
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
    onDialog: async (dialog) => prompts.prompter?.showDialog(id, dialog) ?? null,
    onList: async (list) => prompts.prompter?.showList(id, list) ?? null,
  });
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
