import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { LateWebView } from './late_web_view';
import { pictureScale } from './picture_scale';
import type { WebView, WebViewOptions, WebViews } from './web_views';

/** Loads what shows pages with the first of them: the app's first screen needs none of it. */
export class LateWebViews implements WebViews {
  readonly #link: HostLink;
  readonly #clipboard: Clipboard;
  #views: Promise<Omit<WebViews, 'prepare'>> | null = null;

  constructor(link: HostLink, clipboard: Clipboard) {
    this.#link = link;
    this.#clipboard = clipboard;
  }

  prepare(): void {
    // Without the host there will be no view either.
    this.#link.services.webViews.prepare(pictureScale()).catch(() => {});
    void this.#load();
  }

  open(options: WebViewOptions): WebView {
    return new LateWebView(this.#load().then((views) => views.open(options)));
  }

  #load(): Promise<Omit<WebViews, 'prepare'>> {
    this.#views ??= import('./host_web_views').then(
      ({ HostWebViews }) => new HostWebViews(this.#link, this.#clipboard),
    );
    return this.#views;
  }

  async clear(): Promise<void> {
    // What an earlier start left goes too, though no page was opened since.
    await ((await this.#views) ?? this.#link.services.webViews).clear();
  }
}
