import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { HostWebView } from './host_web_view';
import type { WebView, WebViewOptions, WebViews } from './web_views';

/** Views whose pages run in a browser of the host, which sends pictures of them. */
export class HostWebViews implements WebViews {
  readonly #link: HostLink;
  readonly #clipboard: Clipboard;
  readonly #views = new Map<number, HostWebView>();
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
}
