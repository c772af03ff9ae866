import { connectHost } from '#/platform/connect_host';
import type { HostLink } from '#/platform/host_link';
import { createPageDevice } from '#/platform/page_device';
import type {
  PageDocument,
  WebCaptureRequest,
  WebView,
  WebViewOptions,
  WebViewState,
} from '#/platform/web_views/web_views';
import './main.css';

/** What the tests read. */
const seen = {
  states: [] as WebViewState[],
  calls: [] as { values: readonly unknown[]; origin: string | null; isMainFrame: boolean }[],
  windows: [] as string[],
  /** What pages ask, and what stood in the address bar by then. */
  dialogs: [] as { message: string; address: string }[],
  refused: [] as string[],
  files: 0,
  /** How often somebody chose too much for a page. */
  tooLarge: 0,
  callers: [] as PageDocument[],
  ended: 0,
  /** Whether pages may open windows and ask for the camera. Holds for views that open next. */
  isTrusting: false,
  captures: [] as Omit<WebCaptureRequest, 'caller'>[],
  /** What those who ask for the camera are told. */
  mayCapture: async () => false,
  view: null as WebView | null,
  link: null as HostLink | null,
};

declare global {
  interface Window {
    webViewPage: typeof seen;
  }
}
window.webViewPage = seen;

const key = (name: string) => document.querySelector(`[data-key=${name}]`) as HTMLElement;
const address = key('address') as HTMLInputElement;
const sheet = key('sheet') as HTMLDialogElement;

/** Gives the index of the line that was tapped, or null. */
async function choose(lines: readonly string[], ended: Promise<void>): Promise<number | null> {
  let chosen: number | null = null;
  sheet.replaceChildren(
    ...lines.map((line, index) => {
      const button = document.createElement('button');
      button.textContent = line;
      button.addEventListener('click', () => {
        chosen = index;
        sheet.close();
      });
      return button;
    }),
  );
  void ended.then(() => sheet.close());
  sheet.showModal();
  await new Promise((resolve) => sheet.addEventListener('close', resolve, { once: true }));
  return chosen;
}

const link = await connectHost((loss) => console.warn(`Host: ${loss}`));
const { webViews } = await createPageDevice(link);
seen.link = link;

function show(view: WebView): void {
  seen.view = view;
  document.querySelector('main')?.replaceChildren(view.surface);
}

const trust: Pick<WebViewOptions, 'onCapture' | 'onWindow'> = {
  onWindow(window) {
    const opener = seen.view;
    show(window.show({ onState: () => {}, onClosed: () => opener && show(opener) }));
  },
  async onCapture({ resources, pageOrigin }) {
    seen.captures.push({ resources, pageOrigin });
    return seen.mayCapture();
  },
};

function open(url: string): void {
  const view = webViews.open({
    url,
    scripts: [
      `const request = async (text) => ({ data: { address: await callHandler('request', text) } });
       Object.defineProperty(window, 'zano', { value: { request } })`,
    ],
    onState(state) {
      seen.states.push(state);
      address.value = state.url;
      document.title = state.title;
      key('message').textContent = state.failure
        ? `This page can't be shown (${state.failure.kind}, ${state.failure.code}).`
        : state.progress < 1
          ? 'Loading …'
          : '';
    },
    mayOpen(url) {
      const isRefused = !/^https?:/.test(url) || url.includes('refuse-me');
      if (isRefused) {
        seen.refused.push(url);
      }
      return !isRefused;
    },
    mayRepeat: async () => (await choose(['Send again'], new Promise(() => {}))) === 0,
    onFile: () => {
      seen.files += 1;
    },
    onFilesTooLarge: () => {
      seen.tooLarge += 1;
    },
    onNewWindow: (url) => seen.windows.push(url),
    onWindow: ({ url, isWanted }) => isWanted && seen.windows.push(url),
    async onDialog({ kind, message, defaultText, ended }) {
      seen.dialogs.push({ message: message.slice(0, 100), address: address.value });
      const answer = await choose(['OK', ...(kind === 'alert' ? [] : ['Cancel'])], ended);
      return answer === 0 ? (kind === 'prompt' ? defaultText : true) : null;
    },
    onList: ({ entries, ended }) =>
      choose(
        entries.map(({ text, isSelected }) => (isSelected ? `${text} ✓` : text)),
        ended,
      ),
    ...(seen.isTrusting && trust),
  });
  view.handle('request', async (values, caller) => {
    seen.calls.push({ values, origin: caller.origin, isMainFrame: caller.isMainFrame });
    seen.callers.push(caller);
    void caller.ended.then(() => {
      seen.ended += 1;
    });
    return `answer to ${values[0]}`;
  });
  show(view);
}

/** What the page before still says takes its place in the field. */
let typed = '';
address.addEventListener('input', () => {
  typed = address.value;
});
address.addEventListener('keydown', (event) => {
  if (event.key === 'Enter') {
    if (seen.view) {
      seen.view.load(typed);
    } else {
      open(typed);
    }
  }
});
key('back').addEventListener('click', () => seen.view?.goBack());
key('forward').addEventListener('click', () => seen.view?.goForward());
key('reload').addEventListener('click', () => seen.view?.reload());
key('clear').addEventListener('click', async () => {
  await webViews.clear();
  seen.view = null;
  document.querySelector('main')?.replaceChildren();
  key('message').textContent = 'Everything is forgotten.';
});
// Whoever held the host before this page has been put in order by now.
address.disabled = false;
