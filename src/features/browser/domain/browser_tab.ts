import { bytesToHex } from '@noble/hashes/utils.js';
import { BrowserUrl } from '#/core/browser/browser_url';
import type { WebViewState } from '#/platform/web_views/web_views';
import { Value } from '#/toolkit/value';
import { KeptWebView } from './kept_web_view';

interface TabFields extends WebViewState {
  readonly id: string;
  /** Where the tab began. */
  readonly initialUrl: string;
  /** The tab whose page has opened it. */
  readonly openerId: string | null;
  readonly keepAlive: KeptWebView;
  /** Known to the scripts that the app puts into the tab's pages, and to nobody else. */
  readonly bridgeToken: string;
}

export class BrowserTab extends Value<TabFields> {
  static open(url: string, openerId: string | null = null): BrowserTab {
    return new BrowserTab({
      id: crypto.randomUUID(),
      initialUrl: url,
      openerId,
      url,
      title: '',
      progress: 1,
      canGoBack: false,
      canGoForward: false,
      failure: null,
      keepAlive: new KeptWebView(),
      bridgeToken: bytesToHex(crypto.getRandomValues(new Uint8Array(16))),
    });
  }

  get displayTitle(): string {
    return this.title.trim() || BrowserUrl.hostOf(this.url) || this.url;
  }
}
