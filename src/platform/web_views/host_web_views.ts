import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { HostWebView } from './host_web_view';
import type { WebView, WebViewOptions, WebViews } from './web_views';

/** Views whose pages run in a browser of the host, which sends pictures of them. */
export class HostWebViews implements Omit<WebViews, 'prepare'> {
  readonly #link: HostLink;
  readonly #clipboard: Clipboard;
  readonly #views = new Map<number, HostWebView>();
  /** Those that the host has, with their numbers there. */
  readonly #scripts = new Map<string, number>();
  #lastNumber = 0;

  constructor(link: HostLink, clipboard: Clipboard) {
    this.#link = link;
    this.#clipboard = clipboard;
    link.on('webViews.event', (number, event) => {
      const view = this.#views.get(number);
      if (view) {
        view.receive(event);
      } else if (event.kind === 'window') {
        // Its opener was closed meanwhile, and nobody would ever see it. A host that has gone has none.
        link.services.webViews.close(event.view).catch(() => {});
      }
    });
  }

  open(options: WebViewOptions): WebView {
    this.#lastNumber += 1;
    return this.#show(this.#lastNumber, options, false);
  }

  async clear(): Promise<void> {
    for (const view of [...this.#views.values()]) {
      view.end();
    }
    await this.#link.services.webViews.clear();
  }

  #show(number: number, options: WebViewOptions, isWindow: boolean): HostWebView {
    const view = new HostWebView({
      options,
      number,
      host: this.#link.services.webViews,
      clipboard: this.#clipboard,
      scripts: options.scripts?.map((script) => this.#numberOf(script)) ?? [],
      onClose: () => this.#views.delete(number),
      showWindow: (number, options) => this.#show(number, options, true),
      isWindow,
    });
    this.#views.set(number, view);
    return view;
  }

  #numberOf(script: string): number {
    const known = this.#scripts.get(script);
    if (known !== undefined) {
      return known;
    }
    const number = this.#scripts.size;
    this.#scripts.set(script, number);
    // It arrives before the view that needs it is opened. Without the host there is no view either.
    this.#link.services.webViews.keepScript(number, script).catch(() => {});
    return number;
  }
}
