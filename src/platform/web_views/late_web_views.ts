import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { LateWebView } from './late_web_view';
import type { WebView, WebViewOptions, WebViews } from './web_views';

/** Loads what shows pages with the first of them: the app's first screen needs none of it. */
export class LateWebViews implements WebViews {
  readonly #link: HostLink;
  readonly #clipboard: Clipboard;
  #views: Promise<WebViews> | null = null;

  constructor(link: HostLink, clipboard: Clipboard) {
    this.#link = link;
    this.#clipboard = clipboard;
  }

  open(options: WebViewOptions): WebView {
    this.#views ??= import('./host_web_views').then(
      ({ HostWebViews }) => new HostWebViews(this.#link, this.#clipboard),
    );
    return new LateWebView(this.#views.then((views) => views.open(options)));
  }

  async clear(): Promise<void> {
    // What an earlier start left goes too, though no page was opened since.
    await ((await this.#views) ?? this.#link.services.webViews).clear();
  }
}
