// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { Clipboard } from '../clipboard/clipboard';
import type { HostLink } from '../host_link';
import { HostWebViews } from './host_web_views';
import type { WebView, WebWindow } from './web_views';
import type { WebInput, WebViewEvent } from './web_views_host';

afterEach(() => void vi.useRealTimers());

test('a window that nobody shows is closed, and one that closes itself says so', async () => {
  const closed: number[] = [];
  let tell: (view: number, event: WebViewEvent) => void = () => {};
  const call = async () => {};
  const link = {
    services: {
      webViews: {
        open: call,
        show: call,
        answer: call,
        close: async (view: number) => void closed.push(view),
      },
    },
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
    shown.push(
      window.show({
        onState: ({ url }) => told.push(url),
        mayOpen: (url) => told.push(url) === 0,
        onClosed: () => told.push('closed'),
      }),
    );
  tell(1, { kind: 'window', view: -2, url: 'https://b.test', ...facts });
  const state = { title: '', progress: 1, canGoBack: false, canGoForward: false, failure: null };
  tell(-2, { kind: 'state', state: { ...state, url: 'https://b.test/' } });
  // Whoever has tapped a link wants the app to which it leads.
  const leading = { isMainFrame: true, isForm: false, isRepeated: false };
  tell(-2, { kind: 'navigation', question: 1, url: 'chat:b', ...leading });
  tell(-2, { kind: 'closed' });
  expect([told, closed]).toEqual([
    ['https://b.test/', 'chat:b', 'closed'],
    [-1, -2],
  ]);

  await opener.close();
  tell(1, { kind: 'window', view: -3, url: '', ...facts }); // It was on its way.
  expect(closed).toEqual([-1, -2, 1, -3]);
  expect(shown.length).toBe(1);
});

/** What a view hears of keys and fingers, and how the host tells it of its page. */
function openView() {
  const heard: WebInput[] = [];
  let tell: (view: number, event: WebViewEvent) => void = () => {};
  const call = async () => {};
  const input = async (_view: number, input: WebInput) => void heard.push(input);
  const link = {
    services: { webViews: { open: call, show: call, input } },
    on: (_name: string, listener: typeof tell) => {
      tell = listener;
    },
  } as unknown as HostLink;
  const { surface } = new HostWebViews(link, {} as Clipboard).open({
    url: 'https://a.test',
    onState: () => {},
  });
  const field = surface.querySelector('textarea') ?? expect.fail();
  return { surface, field, heard, tell: (event: WebViewEvent) => tell(1, event) };
}

test('what people still type or press when another site comes is kept from that one', () => {
  vi.useFakeTimers();
  const { surface, field, heard, tell } = openView();
  const type = (key: string) => {
    for (const kind of ['keydown', 'keyup']) {
      field.dispatchEvent(new KeyboardEvent(kind, { key }));
    }
    field.value = key; // As an on-screen keyboard has it.
    field.dispatchEvent(new InputEvent('input'));
    return heard.splice(0).map((input) => input.kind);
  };
  expect(type('a')).toEqual(['key', 'key', 'text']);
  tell({ kind: 'blank' });
  vi.advanceTimersByTime(300);
  expect(type('b')).toEqual([]);
  vi.advanceTimersByTime(450); // By now they have seen it.
  expect(type('c')).toEqual(['key', 'key', 'text']);
  const finger = (kind: string) => {
    surface.dispatchEvent(new PointerEvent(kind, { pointerType: 'touch' }));
    return heard.splice(0).map((input) => input.kind);
  };
  vi.advanceTimersByTime(450);
  expect(finger('pointerdown')).toEqual(['touch']);
  vi.advanceTimersByTime(300);
  expect(finger('pointerup')).toEqual(['touch']);
  tell({ kind: 'blank' });
  vi.advanceTimersByTime(300); // They tap on from the end of their last press.
  expect(finger('pointerdown')).toEqual([]);
});

test('Escape puts away what a page offers to whoever writes there, and is the way back from the next one', () => {
  vi.useFakeTimers();
  vi.advanceTimersByTime(5_000); // Long after the last press of the test before.
  const { field, heard, tell } = openView();
  const press = (key: string) => {
    field.dispatchEvent(new KeyboardEvent('keydown', { key }));
    return heard.splice(0).length;
  };
  tell({ kind: 'focus', isText: true });
  expect([press('a'), press('Escape'), press('Escape')]).toEqual([1, 1, 0]);
  press('b');
  tell({ kind: 'arrived' });
  tell({ kind: 'focus', isText: true }); // It has a field that takes the keys at once.
  expect(press('Escape')).toBe(0);
});
