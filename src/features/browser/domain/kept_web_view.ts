import type { WebView } from '#/platform/web_views/web_views';

/** The web view of one tab. Made when the tab is first shown, it keeps its page until the tab closes. */
export class KeptWebView {
  #view: WebView | null = null;
  /** What else ends with the tab. */
  onDispose: () => void = () => {};

  /** Null before the tab was shown. */
  get view(): WebView | null {
    return this.#view;
  }

  show(open: () => WebView): WebView {
    this.#view ??= open();
    return this.#view;
  }

  async dispose(): Promise<void> {
    this.onDispose();
    await this.#view?.close();
  }
}
