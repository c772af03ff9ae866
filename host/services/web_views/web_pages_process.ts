import { answerCalls, type ChildEvent } from '../../children/child_calls';
import { endWithHost } from '../../children/end_with_host';
import { describeError } from '../../engines/describe_error';
import { WebBrowser, type WebBrowserOptions } from './web_browser';
import { type WebPageMethod, type WebPageOptions, WebPages } from './web_pages';

// By itself the browser ends only when it comes to that, and a page can keep it too busy.
endWithHost(async () => browser?.close());

const port = {
  // The browser goes on telling while it is ended. Without a listener, a host that is gone would be an error that ends this
  // process first.
  post: (message: unknown) => void process.send?.(message, () => {}),
  onMessage: (listener: (message: unknown) => void) => void process.on('message', listener),
};
const emit = (...event: ChildEvent) => port.post(event);

// A page that goes at any moment leaves some behind, and the others have nothing to do with it.
process.on('unhandledRejection', (reason) => emit('trouble', `goes on after ${describeError(reason)}`));

let browser: WebBrowser | null = null;
let pages: WebPages | null = null;

answerCalls(port, {
  /** Gives what each program calls itself, so that the next browser starts once only; null when none starts. */
  async start(options: WebBrowserOptions) {
    browser = await WebBrowser.start(options);
    if (browser) {
      pages = new WebPages(browser, (view, event) => emit('event', [view, event]));
      void browser.ended.then(() => process.exit());
    }
    return browser && options.userAgents;
  },
  open: (view: number, options: WebPageOptions) => pages?.open(view, options),
  call: (view: number, method: WebPageMethod, values: readonly unknown[]) =>
    pages?.call(view, method, values),
  evaluateShown: (script: string) => pages?.evaluateShown(script),
  async close() {
    if (browser) {
      // Not with the answer: this process ends with the browser.
      emit('sessionCookies', await browser.sessionCookies().catch(() => []));
      await browser.close();
    }
  },
  kill: () => browser?.kill(),
});
