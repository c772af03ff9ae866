import type { WebViewFailure } from '#/platform/web_views/web_views';
import type { WebViewsHost } from '#/platform/web_views/web_views_host';
import type { HostEnvironment, HostService } from './host_service';
import { WebBrowserSeat } from './web_views/web_browser_seat';
import type { WebPageMethod } from './web_views/web_pages';
import type { WebPagesChild } from './web_views/web_pages_child';

/** What was prepared for a page ends again if none is opened. */
const preparedLimitMs = 30_000;

interface OpenView {
  /** The process that has its page. */
  readonly pages: Promise<WebPagesChild | null>;
  /** Of what it showed last. */
  url: string;
}

export function createWebViewsService(environment: HostEnvironment): HostService<WebViewsHost> {
  const seat = new WebBrowserSeat(environment);
  return {
    connect(session) {
      const views = new Map<number, OpenView>();
      const scripts = new Map<number, string>();
      let unused: NodeJS.Timeout | undefined;
      session.onEnd(async () => {
        clearTimeout(unused);
        views.clear();
        await seat.vacate('close');
      });

      /** Does nothing for a view that has ended. */
      const call = async (view: number, method: WebPageMethod, ...values: readonly unknown[]) => {
        const pages = await views.get(view)?.pages;
        return pages?.call(view, method, values);
      };
      const order = async (...what: Parameters<typeof call>): Promise<void> => {
        await call(...what);
      };

      /** The page of a view has gone, and can't say so itself. */
      const fail = (view: number, open: OpenView, kind: WebViewFailure['kind']) => {
        if (views.get(view) !== open) {
          return;
        }
        views.delete(view);
        const { url } = open;
        const nothing = { title: '', progress: 1, canGoBack: false, canGoForward: false };
        session.emit('webViews.event', view, {
          kind: 'state',
          state: { ...nothing, url, failure: { kind, url, code: '' } },
        });
      };
      const keep = (view: number, url: string, pages: OpenView['pages']): OpenView => {
        const open = { url, pages };
        views.set(view, open);
        const end = () => fail(view, open, 'ended');
        pages.then((child) => child?.ended.then(end), end);
        return open;
      };
      const take = (scale: number): OpenView['pages'] => {
        const pages = seat.take(scale, (view, event) => {
          const open = views.get(view);
          if (event.kind === 'state' && open) {
            open.url = event.state.url || open.url;
          } else if (event.kind === 'window') {
            keep(event.view, event.url, pages);
          }
          session.emit('webViews.event', view, event);
        });
        return pages;
      };

      // Whole-app tests look into the page that people see.
      environment.controls.on('web_views.evaluate', async (script) => {
        const pages = await [...views.values()].at(-1)?.pages;
        return pages?.evaluateShown(String(script));
      });

      return {
        async keepScript(number, script) {
          scripts.set(number, script);
        },
        async prepare(scale) {
          take(scale).catch(() => {}); // Whoever opens a page hears of it.
          clearTimeout(unused);
          unused = setTimeout(() => {
            if (views.size === 0) {
              void seat.vacate('close');
            }
          }, preparedLimitMs);
        },
        async open(view, { scale, ...options }) {
          const open = keep(view, options.url, take(scale));
          try {
            const pages = await open.pages;
            if (!pages) {
              fail(view, open, 'noBrowser');
              return;
            }
            const texts = options.scripts.map((script) => scripts.get(script) ?? '');
            await pages.open(view, { ...options, scripts: texts });
          } catch (error) {
            environment.log.warn(`Web views: a page did not open: ${error}`);
            fail(view, open, 'crashed');
          }
        },
        load: (view, url) => order(view, 'load', url),
        go: (view, where) => order(view, 'go', where),
        evaluate: (view, document, script) => call(view, 'evaluate', document, script),
        show: (view, size) => order(view, 'show', size),
        drawn: (view) => order(view, 'drawn'),
        input: (view, input) => order(view, 'input', input),
        answer: (view, question, answer) => order(view, 'answer', question, answer),
        async close(view) {
          const closing = order(view, 'close');
          views.delete(view);
          await closing;
          if (views.size === 0) {
            await seat.vacate('close');
          }
        },
        async clear() {
          views.clear();
          await seat.clear();
        },
      };
    },
    close: () => seat.vacate('close'),
  };
}
