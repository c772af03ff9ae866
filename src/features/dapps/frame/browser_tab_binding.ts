import type { WebView } from '#/platform/web_views/web_views';

export interface TabView extends Pick<WebView, 'handle'> {
  readonly surface: Pick<EventTarget, 'addEventListener'>;
}

/** Joins the pages of one tab to the wallet. */
export interface BrowserTabBinding {
  /** They run in each document before the page's own scripts. */
  readonly userScripts: readonly string[];
  /** Called once, before anybody else hears of the view. */
  attach(view: TabView): void;
  /** The tab has closed. */
  detach(): void;
}
