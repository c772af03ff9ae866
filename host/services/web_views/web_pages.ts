import { randomInt, randomUUID } from 'node:crypto';
import { join } from 'node:path';
import type { HostWebViewOptions, WebViewEvent } from '#/platform/web_views/web_views_host';
import { GivenFiles } from './given_files';
import type { WebBrowser } from './web_browser';
import { WebPage, type WebPageParts } from './web_page';

export interface WebPageOptions extends Omit<HostWebViewOptions, 'scale' | 'scripts'> {
  readonly scripts: readonly string[];
}

/** What can be asked of one page. */
export type WebPageMethod = 'load' | 'go' | 'evaluate' | 'show' | 'drawn' | 'input' | 'answer' | 'close';

/** The pages of one browser, by the numbers of their views. */
export class WebPages {
  readonly #browser: WebBrowser;
  readonly #tell: (view: number, event: WebViewEvent) => void;
  readonly #pages = new Map<number, Promise<WebPage>>();

  constructor(browser: WebBrowser, tell: (view: number, event: WebViewEvent) => void) {
    this.#browser = browser;
    this.#tell = tell;
  }

  async open(view: number, options: WebPageOptions): Promise<void> {
    const before = this.#pages.get(view);
    // Known at once: what the app says next about the view can come with the same packet.
    const opening = (async () => {
      await (await before)?.close();
      return WebPage.open(options.url, this.#partsOf(view, options));
    })();
    this.#pages.set(view, opening);
    await opening;
  }

  /** Does nothing for a view that has ended. */
  async call(view: number, method: WebPageMethod, values: readonly unknown[]): Promise<unknown> {
    const page = await this.#pages.get(view);
    if (method === 'close') {
      this.#pages.delete(view);
    }
    return page && Reflect.apply(page[method], page, values);
  }

  async evaluateShown(script: string): Promise<unknown> {
    const open = await Promise.all(this.#pages.values());
    return open.find((page) => page.isShown)?.evaluate(null, script);
  }

  #partsOf(view: number, options: WebPageOptions): WebPageParts {
    return {
      browser: this.#browser,
      scripts: options.scripts,
      files: new GivenFiles(join(this.#browser.givenFolder, randomUUID())),
      tell: (event) => this.#tell(view, event),
      hasCamera: options.hasCamera,
      onWindow: (target, facts) => {
        // By chance, because the views of a browser that has ended keep their numbers.
        const window = -randomInt(1, 2 ** 47);
        this.#tell(view, { kind: 'window', view: window, ...facts });
        const page = WebPage.inWindow(target, facts, this.#partsOf(window, options));
        this.#pages.set(window, Promise.resolve(page));
      },
    };
  }
}
