import { expect, test, vi } from 'vitest';
import type { HostEnvironment, PageSession } from './host_service';
import { createWebViewsService } from './web_views_service';

const pages = vi.hoisted(() => ({ open: vi.fn(), call: vi.fn(), ended: new Promise(() => {}) }));
vi.mock('./web_views/web_browser_seat', () => ({
  WebBrowserSeat: class {
    readonly take = async () => pages;
  },
}));

test('what is said about a view in one breath with opening it reaches its page', async () => {
  const environment = { controls: { on: () => {} } } as unknown as HostEnvironment;
  const session = { onEnd: () => {}, emit: () => {} } as unknown as PageSession;
  const views = await createWebViewsService(environment).connect(session);
  const size = { width: 360, height: 640 };
  const options = { url: 'https://a.test/', scale: 1, scripts: [], hasCamera: false };
  await Promise.all([views.open(1, options), views.show(1, size)]);
  expect(pages.call).toHaveBeenCalledExactlyOnceWith(1, 'show', [size]);
  expect(pages.open.mock.invocationCallOrder).toEqual([1]);
});
