import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { HostWebView } from './host_web_view';
import type { WebView, WebViewOptions, WebViews } from './web_views';

/** Views whose pages run in a browser of the host, which sends pictures of them. */
export class HostWebViews implements WebViews {
  readonly #link: HostLink;
  readonly #clipboard: Clipboard;
  readonly #views = new Map<number, HostWebView>();
  /** Those that the host has, with their numbers there. */
  readonly #scripts = new Map<string, number>();
  #lastNumber = 0;

  constructor(link: HostLink, clipboard: Clipboard) {
    this.#link = link;
    this.#clipboard = clipboard;
    link.on('webViews.event', (number, event) => this.#views.get(number)?.receive(event));
  }

  open(options: WebViewOptions): WebView {
    this.#lastNumber += 1;
    const number = this.#lastNumber;
    const view = new HostWebView({
      options,
      number,
      host: this.#link.services.webViews,
      clipboard: this.#clipboard,
      scripts: options.scripts?.map((script) => this.#numberOf(script)) ?? [],
      onClose: () => this.#views.delete(number),
    });
    this.#views.set(number, view);
    return view;
  }

  async clear(): Promise<void> {
    for (const view of [...this.#views.values()]) {
      view.end();
    }
    await this.#link.services.webViews.clear();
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
