import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import type { HostWebViewOptions, WebViewsHost } from '#/platform/web_views/web_views_host';
import type { HostEnvironment, HostService } from './host_service';
import { GivenFiles } from './web_views/given_files';
import type { WebBrowser } from './web_views/web_browser';
import { WebBrowserSeat } from './web_views/web_browser_seat';
import { WebPage, type WebPageParts } from './web_views/web_page';

export function createWebViewsService(environment: HostEnvironment): HostService<WebViewsHost> {
  const seat = new WebBrowserSeat(environment);
  return {
    connect(session) {
      const pages = new Map<number, Promise<WebPage | null>>();
      const scripts = new Map<number, string>();
      let lastWindow = 0;
      session.onEnd(async () => {
        pages.clear();
        await seat.vacate('close');
      });
      /** Does nothing for a view that has ended. */
      const on = async (view: number, act: (page: WebPage) => unknown): Promise<unknown> => {
        const page = await pages.get(view);
        return page && act(page);
      };
      const order = async (view: number, act: (page: WebPage) => unknown): Promise<void> => {
        await on(view, act);
      };

      const partsOf = (
        view: number,
        browser: WebBrowser,
        options: Omit<HostWebViewOptions, 'url' | 'scale'>,
      ) => {
        const tell: WebPageParts['tell'] = (event) => session.emit('webViews.event', view, event);
        const parts: WebPageParts = {
          browser,
          scripts: options.scripts.map((script) => scripts.get(script) ?? ''),
          files: new GivenFiles(join(seat.givenFolder, randomUUID())),
          tell,
          hasCamera: options.hasCamera,
          onWindow: options.hasWindows
            ? (window, url) => {
                lastWindow -= 1;
                tell({ kind: 'window', view: lastWindow, url });
                const parts = partsOf(lastWindow, browser, { ...options, scripts: [] });
                pages.set(lastWindow, Promise.resolve(WebPage.inWindow(window, parts)));
              }
            : null,
        };
        return parts;
      };

      // Whole-app tests look into the page that people see.
      environment.controls.on('web_views.evaluate', async (script) => {
        const open = await Promise.all(pages.values());
        return open.find((page) => page?.isShown)?.evaluate(null, String(script));
      });

      return {
        async keepScript(number, script) {
          scripts.set(number, script);
        },
        async open(view, options) {
          const closing = order(view, (page) => page.close());
          const fail = (kind: 'crashed' | 'noBrowser') => {
            const nothing = { title: '', progress: 1, canGoBack: false, canGoForward: false };
            const failure = { kind, url: options.url, code: '' };
            session.emit('webViews.event', view, {
              kind: 'state',
              state: { ...nothing, url: options.url, failure },
            });
          };
          // Known at once: what the app says next about the view can come with the same packet.
          const opening = (async () => {
            await closing;
            const browser = await seat.take(options.scale);
            void browser?.ended.then(() => {
              if (pages.get(view) === opening) {
                pages.delete(view);
                fail('crashed');
              }
            });
            return browser && WebPage.open(options.url, partsOf(view, browser, options));
          })();
          pages.set(view, opening);
          const outcome = await opening.catch((error) => {
            environment.log.warn(`Web views: a page did not open: ${error}`);
            return 'crashed' as const;
          });
          if ((outcome === null || outcome === 'crashed') && pages.get(view) === opening) {
            pages.delete(view);
            fail(outcome ?? 'noBrowser');
          }
        },
        load: (view, url) => order(view, (page) => page.load(url)),
        go: (view, where) => order(view, (page) => page.go(where)),
        evaluate: (view, document, script) => on(view, (page) => page.evaluate(document, script)),
        show: (view, size) => order(view, (page) => page.show(size)),
        drawn: (view) => order(view, (page) => page.drawn()),
        input: (view, input) => order(view, (page) => page.input(input)),
        answer: (view, question, answer) => order(view, (page) => page.answer(question, answer)),
        async close(view) {
          const page = pages.get(view);
          pages.delete(view);
          await (await page)?.close();
          if (pages.size === 0) {
            await seat.vacate('close');
          }
        },
        async clear() {
          pages.clear();
          await seat.clear();
        },
      };
    },
    close: () => seat.vacate('close'),
  };
}
