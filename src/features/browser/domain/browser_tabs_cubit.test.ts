// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakeWebView } from '#/platform/web_views/fake_web_views';
import { BrowserTabsCubit } from './browser_tabs_cubit';

let session: WalletSessionManager;
let tabs: BrowserTabsCubit;
// Each test begins with an open Zano wallet and no tabs.
beforeEach(() => {
  session = new WalletSessionManager();
  session.begin('w', new FakeLifecycleWallet(CoinType.zano));
  tabs = new BrowserTabsCubit(session);
});

/**
 * Opens the hosts in turn and answers their ids; the last one is then on the screen. An address
 * that is refused fails the test.
 */
const open = (...hosts: string[]) => hosts.map((host) => tabs.open(`${host}.test`) ?? expect.fail());
const hosts = () => tabs.state.tabs.map(({ url }) => new URL(url).hostname.replace('.test', ''));
const active = () => tabs.state.active?.url;

test('an address that a tab began with, or shows now, brings that tab back', () => {
  const [a, b] = open('a', 'b') as [string, string];
  tabs.update(a, { url: 'https://a.test/next' });
  // Tab `a` began at the root and now shows /next, and both addresses find it. 'word' is no
  // address and gives null.
  expect([tabs.open('https://a.test/next'), active()]).toEqual([a, 'https://a.test/next']);
  expect([tabs.open('b.test'), tabs.open('a.test'), tabs.open('word')]).toEqual([b, a, null]);
  expect(hosts()).toEqual(['a', 'b']);
});

test('a tab that has led elsewhere comes back to the address that people want, and to none that a page wants', () => {
  const [bookmark] = open('a') as [string];
  const view = new FakeWebView({ url: 'https://a.test/', onState: () => {} });
  const load = vi.spyOn(view, 'load');
  // Gives the tab a view, so that the test can see what is loaded into it.
  tabs.state.active?.keepAlive.show(() => view);
  tabs.update(bookmark, { url: 'https://forum.test/' });
  const [other] = open('b') as [string];
  // With an opener, the tab that began at a.test but shows the forum is not taken back; a third
  // tab appears.
  tabs.open('a.test', other);
  expect(hosts()).toEqual(['forum', 'b', 'a']);
  tabs.closeTab(tabs.state.activeId ?? '');
  // Without an opener the first tab is found by the address it began with. It shows the forum by
  // now, so a.test is loaded into it again.
  expect(tabs.open('a.test')).toBe(bookmark);
  expect(load).toHaveBeenCalledExactlyOnceWith('https://a.test/');
  // So does one that couldn't be reached.
  const url = 'https://a.test/';
  // The tab shows the right address, but with a failure, so opening it loads the page a second
  // time.
  tabs.update(bookmark, { url, failure: { kind: 'certificate', url, code: '' } });
  tabs.open('a.test');
  expect(load).toHaveBeenCalledTimes(2);
});

test('an address that is typed over a page shows, whatever window that page opens or closes meanwhile', () => {
  const [shop = ''] = open('shop');
  const view = new FakeWebView({ url: 'https://shop.test/', onState: () => {} });
  tabs.state.active?.keepAlive.show(() => view);
  const bank = 'https://bank.test/';
  tabs.open('thief.test', shop);
  // The thief's window is in front at this moment; `goTo` brings the shop's tab back and loads the
  // bank there.
  tabs.goTo(shop, bank);
  expect([tabs.state.activeId, view.actions]).toEqual([shop, [`load ${bank}`]]);
  tabs.closeTab(shop);
  // The shop's tab is gone, so the address gets a tab of its own.
  tabs.goTo(shop, bank);
  expect([hosts(), active()]).toEqual([['thief', 'bank'], bank]);
});

test('whoever opens the bank’s window has no hold on what others open there', () => {
  const [shop = ''] = open('shop', 'thief');
  const url = 'https://bank.test/';
  const openWindow = (site: string | null) => {
    // With a site, `openWindow` leaves `initialUrl` empty and shows the site as the address, so a
    // search for the bank doesn't find this window. With null it carries the bank's address in
    // both fields.
    const window = tabs.state.active?.openWindow({ url, site }) ?? expect.fail();
    tabs.add(window);
    return window.id;
  };
  const held = openWindow('https://thief.test');
  const linked = tabs.open(url, shop);
  expect(linked).not.toBe(held);
  // Closed so that the next opening can't simply find this tab.
  tabs.closeTab(linked ?? '');
  const [bank = ''] = open('bank');
  expect(bank).not.toBe(held);
  expect(tabs.open('bank.test')).toBe(bank);
  tabs.closeTab(bank);
  // A window that knows no opener is as good as any tab.
  const free = openWindow(null);
  expect([tabs.open(url, shop), tabs.open(url)]).toEqual([free, free]);
});

test('from a tab that a page has opened the way back leads to that page', () => {
  const [a] = open('a', 'b') as [string];
  tabs.open('c.test', a);
  const { active: opened } = tabs.state;
  // The way back closes `c` and shows its opener `a`, although `b` stands right beside it.
  tabs.returnToOpener(opened ?? expect.fail());
  expect([hosts(), active()]).toEqual([['a', 'b'], 'https://a.test/']);
  // By itself, while people see another one.
  tabs.open('c.test', a);
  const { active: late } = tabs.state;
  tabs.open('b.test');
  // `late` is no longer on the screen: it closes, and people stay on `b`.
  tabs.returnToOpener(late ?? expect.fail());
  expect([hosts(), active()]).toEqual([['a', 'b'], 'https://b.test/']);
});

test('a ninth tab takes the place of the oldest that isn’t on the screen', () => {
  const [a] = open('a', 'b', 'c', 'd', 'e', 'f', 'g', 'h') as [string];
  open('i');
  expect(hosts()).toEqual(['b', 'c', 'd', 'e', 'f', 'g', 'h', 'i']);
  // Tab `a` was pushed out, so its id is unknown now and nothing happens.
  tabs.activate(a);
  expect(active()).toBe('https://i.test/');
  // Opening `b` again makes it recent without moving it, so `j` pushes out `c` instead.
  tabs.open('b.test');
  open('j');
  expect(hosts()).toEqual(['b', 'd', 'e', 'f', 'g', 'h', 'i', 'j']);
});

test('what a page opens takes the place of what it has opened before', () => {
  const [, thief = ''] = open('mine', 'thief');
  // Two tabs and the windows a to f make eight. Then `g` replaces `a` and `h` replaces `b`, while
  // 'mine', the oldest of all, stays.
  for (const name of ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h']) {
    tabs.open(`${name}.test`, thief);
    tabs.activate(thief);
  }
  expect(hosts()).toEqual(['mine', 'thief', 'c', 'd', 'e', 'f', 'g', 'h']);
});

test('a shop stays open behind the payment that has opened the bank’s window', () => {
  const [shop = ''] = open('shop', 'b', 'c', 'd', 'e', 'f', 'g', 'h');
  tabs.activate(shop);
  const payment = tabs.open('payment.test', shop);
  // The payment has pushed out `b`, and the bank now pushes out `c`. The shop comes first in the
  // row, yet it stays.
  tabs.open('bank.test', payment);
  expect(hosts()).toEqual(['shop', 'd', 'e', 'f', 'g', 'h', 'payment', 'bank']);
});

test('a chain of windows, each opened by the one before, pushes out few of the tabs that people have opened', () => {
  let [, , , , , last = ''] = open('a', 'b', 'c', 'd', 'e', 'thief');
  // The windows w1 and w2 fill the eight places. From w3 on each one replaces an earlier window of
  // the chain, until w8 and w9 are left beside the six tabs.
  for (let window = 1; window <= 9; window += 1) {
    last = tabs.open(`w${window}.test`, last) ?? expect.fail();
  }
  expect(hosts()).toEqual(['a', 'b', 'c', 'd', 'e', 'thief', 'w8', 'w9']);
});

test('when the tab on the screen closes, its neighbour shows', () => {
  const [a, b, c] = open('a', 'b', 'c') as [string, string, string];
  tabs.activate(b);
  // The neighbour on the right comes first; when `c` closes as the last in the row, the one on the
  // left shows.
  tabs.closeTab(b);
  expect(active()).toBe('https://c.test/');
  tabs.closeTab(c);
  expect(active()).toBe('https://a.test/');
  open('d');
  // Tab `a` isn't on the screen, so closing it leaves `d` in front.
  tabs.closeTab(a);
  expect(active()).toBe('https://d.test/');
  tabs.closeTab(tabs.state.activeId ?? '');
  expect([tabs.state.isEmpty, tabs.state.activeId]).toEqual([true, null]);
});

test('what a page repeats is no news', () => {
  const [a] = open('a') as [string];
  let news = 0;
  tabs.addListener(() => {
    news += 1;
  });
  // A blank title differs from the empty one at the start, which is the single piece of news. The
  // repeat and the unknown id below add none, and the blank title still displays as the host.
  tabs.update(a, { title: ' ', progress: 1 });
  tabs.update(a, { title: ' ', canGoBack: false });
  tabs.update('gone', { title: 'x' });
  expect([news, tabs.state.active?.displayTitle]).toEqual([1, 'a.test']);
});

test('no tab outlives its wallet or its profile', async () => {
  open('a');
  // Deleting another wallet leaves the tabs alone; the lock that follows closes them.
  session.beginDeleting('other');
  expect(hosts()).toEqual(['a']);
  session.lock();
  expect(hosts()).toEqual([]);
  session.begin('w', new FakeLifecycleWallet(CoinType.zano));
  open('b');
  // Here the wallet stays open: the reset closes the tabs by itself.
  await tabs.resetForProfile();
  expect(hosts()).toEqual([]);
});
