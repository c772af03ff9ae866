import type { WebView } from '#/platform/web_views/web_views';

/** The web view of one tab. Made when the tab is first shown, it keeps its page until the tab closes. */
export class KeptWebView {
  #view: WebView | null = null;
  #isToReturn = false;
  /** What else ends with the tab. */
  onDispose: () => void = () => {};

  /** Null before the tab was shown. */
  get view(): WebView | null {
    return this.#view;
  }

  show(open: () => WebView): WebView {
    this.#view ??= open();
    if (this.#isToReturn) {
      this.#isToReturn = false;
      this.#view.reload();
    }
    return this.#view;
  }

  /** In a view that was shown before. */
  load(url: string): void {
    this.#isToReturn = false;
    this.#view?.load(url);
  }

  /** Its page has ended while nobody saw it, and not by itself: it is loaded again when people come back to it. */
  returnWhenShown(): void {
    this.#isToReturn = true;
  }

  async dispose(): Promise<void> {
    this.onDispose();
    await this.#view?.close();
  }
}
