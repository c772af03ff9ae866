import { bytesToHex } from '@noble/hashes/utils.js';
import { BrowserUrl } from '#/core/browser/browser_url';
import type { WebViewState, WebWindow } from '#/platform/web_views/web_views';
import { Value } from '#/toolkit/value';
import { KeptWebView } from './kept_web_view';

interface TabFields extends WebViewState {
  readonly id: string;
  /** Where the tab began; empty for a window that the page which has opened it can lead on at any time. */
  readonly initialUrl: string;
  /** The tab whose page has opened it. */
  readonly openerId: string | null;
  readonly keepAlive: KeptWebView;
  /** Known to the scripts that the app puts into the tab's pages, and to nobody else. */
  readonly bridgeToken: string;
}

export class BrowserTab extends Value<TabFields> {
  /** For a window of this tab's page. Its scripts are the same, and know this tab's token. */
  openWindow({ url, site }: Pick<WebWindow, 'url' | 'site'>): BrowserTab {
    const { id, bridgeToken } = this;
    // What this page may fill never stands under the name of the one to which it leads.
    const tab = BrowserTab.open(site ?? url, id);
    return tab.copyWith({ initialUrl: site === null ? url : '', bridgeToken });
  }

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
