// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { HostWebViews } from './host_web_views';
import type { WebView, WebWindow } from './web_views';
import type { WebViewEvent } from './web_views_host';

test('a window that nobody shows is closed, and one that closes itself says so', async () => {
  const closed: number[] = [];
  let tell: (view: number, event: WebViewEvent) => void = () => {};
  const call = async () => {};
  const link = {
    services: { webViews: { open: call, show: call, close: async (view: number) => void closed.push(view) } },
    on: (_name: string, listener: typeof tell) => {
      tell = listener;
    },
  } as unknown as HostLink;
  const views = new HostWebViews(link, {} as Clipboard);
  const onWindow: { take: (window: WebWindow) => void } = { take: () => {} };
  const open = () =>
    views.open({ url: 'https://a.test', onState: () => {}, onWindow: (window) => onWindow.take(window) });
  const opener = open();

  const facts = { isWanted: true, site: 'https://a.test' };
  tell(1, { kind: 'window', view: -1, url: '', ...facts });
  expect(closed).toEqual([-1]);

  const shown: WebView[] = [];
  const told: string[] = [];
  onWindow.take = (window) =>
    shown.push(window.show({ onState: ({ url }) => told.push(url), onClosed: () => told.push('closed') }));
  tell(1, { kind: 'window', view: -2, url: 'https://b.test', ...facts });
  const state = { title: '', progress: 1, canGoBack: false, canGoForward: false, failure: null };
  tell(-2, { kind: 'state', state: { ...state, url: 'https://b.test/' } });
  tell(-2, { kind: 'closed' });
  expect([told, closed]).toEqual([
    ['https://b.test/', 'closed'],
    [-1, -2],
  ]);

  await opener.close();
  tell(1, { kind: 'window', view: -3, url: '', ...facts }); // It was on its way.
  expect(closed).toEqual([-1, -2, 1, -3]);
  expect(shown.length).toBe(1);
});
