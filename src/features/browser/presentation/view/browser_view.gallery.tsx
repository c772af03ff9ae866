/*
 * Shows the browser's frame in each state listed in `pages`, one below the other, with a white box
 * in place of the page. Taps do nothing here.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import type { WebViewFailure, WebViewState } from '#/platform/web_views/web_views';
import { BrowserTab } from '../../domain/browser_tab';
import { BrowserView } from './browser_view';

const press = () => {};
/**
 * The name starts like a bank's and ends in somebody else's domain, so a bar too narrow for it
 * must still show the end.
 */
const url = 'https://secure.bank.example.com.login.shop-of-a-thief.example/';
const failed = (kind: WebViewFailure['kind']) => ({ failure: { kind, url, code: '' } });

/** The frame around a page, which itself is another browser's picture. */
export default function Browser({ coin }: GalleryPageProps) {
  // Each entry holds only what differs from a newly opened tab.
  const pages: Readonly<Record<string, Partial<WebViewState>>> = {
    page: { canGoBack: true, url: 'https://shop.example.com/' },
    'long name': { progress: 0.4, url },
    'not secure': { canGoForward: true, url: url.replace('https', 'http') },
    certificate: failed('certificate'),
    offline: failed('offline'),
    'not found': failed('notFound'),
    unreachable: failed('unreachable'),
    crashed: failed('crashed'),
    'no browser': failed('noBrowser'),
  };
  // The coin varies the rest: index 0 gives one tab and a bookmark, index 1 two tabs and none.
  return Object.entries(pages).map(([title, change]) => (
    <div key={title} style={{ height: 640 }}>
      <BrowserView
        tab={BrowserTab.open(url).copyWith(change)}
        openTabs={coin.index + 1}
        isBookmarked={coin.index % 2 === 0}
        onLeave={press}
        onAddress={press}
        onTabs={press}
        onBack={press}
        onForward={press}
        onReload={press}
        onStop={press}
        onBookmark={press}
        onMenu={press}
      >
        <div style={{ height: '100%', background: '#fff' }} />
      </BrowserView>
    </div>
  ));
}
