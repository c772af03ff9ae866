import { expect, test, vi } from 'vitest';
import type { HostEnvironment, PageSession } from './host_service';
import { WebPage } from './web_views/web_page';
import { createWebViewsService } from './web_views_service';

vi.mock('./web_views/web_browser_seat', () => ({
  WebBrowserSeat: class {
    readonly givenFolder = '';
    readonly take = async () => ({ ended: new Promise(() => {}) });
  },
}));

test('what is said about a view in one breath with opening it reaches its page', async () => {
  const show = vi.fn();
  vi.spyOn(WebPage, 'open').mockResolvedValue({ show } as unknown as WebPage);
  const environment = { controls: { on: () => {} } } as unknown as HostEnvironment;
  const session = { onEnd: () => {}, emit: () => {} } as unknown as PageSession;
  const views = await createWebViewsService(environment).connect(session);
  const size = { width: 360, height: 640 };
  const options = { url: 'https://a.test/', scale: 1, scripts: [], hasWindows: false, hasCamera: false };
  await Promise.all([views.open(1, options), views.show(1, size)]);
  expect(show).toHaveBeenCalledExactlyOnceWith(size);
});
