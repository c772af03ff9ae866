// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type AliasService, aliasServiceToken } from '#/core/aliases/alias_service';
import { CoinType } from '#/core/coins/coin_type';
import { ImageCache, imageCacheToken } from '#/core/images/image_cache';
import { ConnectivityMonitor, connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { type NodeSelectionService, nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { RestoredData, restoredDataToken } from '#/core/storage/restored_data';
import { StorageLosses, storageLossesToken } from '#/core/storage/storage_losses';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import type { FakeWebView } from '#/platform/web_views/fake_web_views';
import type { WebDialog } from '#/platform/web_views/web_views';
import { sl } from '#/toolkit/locator';
import { RouteLocation } from '#/toolkit/navigation/route_location';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { browserTabsCubitToken } from '../../domain/browser_tabs_cubit';
import { initBrowserDependencies } from '../../injection_container';
import BrowserViewPage from './browser_view_page';

/**
 * The address that the first tab has at the start of each test.
 */
const shop = 'https://shop.test/';

let device: FakeDevice;
let router: Router;
let session: WalletSessionManager;
// Everything is registered before the route is pushed, because the page looks its services up
// while it renders.
beforeEach(async () => {
  device = createFakeDevice();
  session = new WalletSessionManager();
  // The page reads its coin from this session, and locking it later must close the tabs.
  session.begin('w', new FakeLifecycleWallet(CoinType.zano));
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(preferencesToken, device.preferences);
  sl.registerSingleton(walletSessionManagerToken, session);
  sl.registerSingleton(connectivityMonitorToken, new ConnectivityMonitor(device.connectivity));
  sl.registerSingleton(restoredDataToken, new RestoredData());
  sl.registerSingleton(storageLossesToken, new StorageLosses());
  sl.registerSingleton(snackBarsToken, new SnackBars());
  sl.registerSingleton(
    imageCacheToken,
    new ImageCache({ http: device.http, files: new FakeFileSystem(Date.now) }),
  );
  // No page here connects to the wallet.
  sl.registerSingleton(nodeSelectionServiceToken, {} as NodeSelectionService);
  sl.registerSingleton(aliasServiceToken, {} as AliasService);
  initBrowserDependencies();
  const location = new RouteLocation(`/view?url=${encodeURIComponent(shop)}`);
  router = showPages({
    '/': () => null,
    '/view': () => <BrowserViewPage location={location} parameters={{}} extra={null} />,
  });
  // The empty route '/' stays below, so two routes mean that the browser is open and one that it
  // has gone.
  await act(async () => void router.push('/view'));
  // What joins its tabs to the wallet is loaded first.
  await vi.waitFor(async () => {
    // An empty `act` lets pending promises and their renders finish before the next look.
    await act(async () => {});
    // From here on place 0 is the shop's view.
    expect(views()).toHaveLength(1);
  }, 10_000);
});
// The order matters: the tree is unmounted first, then holders get their moment to close, and the
// locator is emptied last.
afterEach(async () => {
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  sl.reset();
});

/**
 * Views that were closed stay in this list, so a place means the same view through a whole test.
 */
const views = () => device.webViews.views;
const pageOf = (place: number) => views()[place] ?? expect.fail(`no page ${place}`);
const view = (key: string) => document.querySelector<HTMLElement>(`[data-key="${key}"]`);
/**
 * Sends a click without a pointerdown. Tests that need a touch on the page send one to its surface
 * themselves.
 */
const tap = (key: string) =>
  act(async () => {
    fireEvent.click(view(key) ?? expect.fail(`no ${key}`));
  });

test('a tab keeps its page while another one shows, and the last one takes the screen along', async () => {
  await act(async () => void sl.get(browserTabsCubitToken).open('other.test'));
  // The hidden page is taken out of the document but not closed.
  expect(views().map(({ surface }) => surface.isConnected)).toEqual([false, true]);
  // This address is open already, so its tab comes forward and no third view is made.
  await act(async () => void sl.get(browserTabsCubitToken).open(shop));
  expect(views().map(({ surface }) => surface.isConnected)).toEqual([true, false]);
  // Going to and fro has neither reloaded nor closed a page.
  expect(views().flatMap(({ actions }) => actions)).toEqual([]);
  await act(async () => session.lock());
  expect(views().map(({ actions }) => actions)).toEqual([['close'], ['close']]);
  // With no tabs left the browser closes its own route, too.
  expect(router.routes).toHaveLength(1);
});

test('who leaves and comes back at once finds the page again', async () => {
  // The route is pushed again before the old screen has had time to go.
  await act(async () => void router.maybePop());
  await act(async () => void router.push('/view'));
  await act(async () => void sl.get(browserTabsCubitToken).open('other.test'));
  // Time for the old screen to disappear, after which just one may be left.
  await act(() => new Promise((resolve) => setTimeout(resolve, 600)));
  expect(document.querySelectorAll('[data-key=browser_page]')).toHaveLength(1);
  // Two views in all: coming back took the shop's old one instead of opening another.
  expect(views().map(({ surface }) => surface.isConnected)).toEqual([false, true]);
});

test('the way back leads through the pages first', async () => {
  await act(async () => pageOf(0).show({ canGoBack: true, url: 'https://shop.test/next' }));
  await act(async () => void router.maybePop());
  // The page took the step back, and the route stayed.
  expect([pageOf(0).actions, router.routes.length]).toEqual([['back'], 2]);
  // Now there is neither a page to go back to nor a tab that opened this one, so the next step
  // leaves the browser.
  await act(async () => pageOf(0).show({ canGoBack: false }));
  await act(async () => void router.maybePop());
  expect(router.routes).toHaveLength(1);
});

test('without a connection the way back leaves the pages, which nobody sees then', async () => {
  await act(async () => pageOf(0).show({ canGoBack: true }));
  device.connectivity.change('none');
  // The monitor has to notice the change before the way back is tried.
  await act(() => sl.get(connectivityMonitorToken).recheck());
  await act(async () => void router.maybePop());
  // `canGoBack` is still true, yet the page hears nothing and the route goes.
  expect([pageOf(0).actions, router.routes.length]).toEqual([[], 1]);
});

test('a page that can’t be shown says why, and is tried again', async () => {
  const failure = { kind: 'certificate', url: 'https://bank.test/', code: 'ERR_CERT_DATE_INVALID' } as const;
  // Both addresses are set, since the bar reads the tab's and the message reads the failure's.
  await act(async () => pageOf(0).show({ url: failure.url, failure }));
  screen.getByText("This site can't prove who it is");
  // The address is https, but a certificate failure makes it doubtful, so the warning stands
  // beside the host. There is no space before the dot because the two are separate elements.
  expect(view('browser_address')?.textContent).toBe('bank.test· Not secure');
  await tap('browser_retry');
  // The retry button ends in the view's own `reload`.
  expect(pageOf(0).actions).toEqual(['reload']);
});

test('when all pages have ended, the one on the screen says so, and others come back when people do', async () => {
  await act(async () => void sl.get(browserTabsCubitToken).open('other.test'));
  // Both views report the same end, the one on the screen and the hidden one.
  for (const place of [0, 1]) {
    const failure = { kind: 'ended', url: shop, code: '' } as const;
    await act(async () => pageOf(place).show({ failure }));
  }
  screen.getByText('This page has stopped');
  // Neither is loaded again by itself; the visible one waits for people to ask.
  expect(views().flatMap(({ actions }) => actions)).toEqual([]);
  await act(async () => void sl.get(browserTabsCubitToken).open(shop));
  expect(screen.queryByText('This page has stopped')).toBeNull();
  // Coming to the front has reloaded the shop once, while the other tab is left as it ended.
  expect(views().map(({ actions }) => actions)).toEqual([['reload'], []]);
});

test('only the page on the screen asks anything, or opens a tab or another app, and that once for each touch', async () => {
  // These are the handlers that the view got when it was opened, called here as the page would
  // cause them to be.
  const { mayOpen, onDialog, onNewWindow } = pageOf(0).options;
  // `ended` never resolves, so the dialog stays until somebody answers it.
  const dialog: WebDialog = {
    kind: 'confirm',
    message: 'Sure?',
    defaultText: '',
    ended: Promise.withResolvers<void>().promise,
  };
  // The answer is `false` each time, as the page itself must not go to such an address. Whether an
  // app was opened shows only in `device.links.opened`.
  const openMail = () => act(async () => expect(mayOpen?.('mailto:a@shop.test', true)).toBe(false));
  await openMail();
  // Nobody has touched the page yet.
  expect(device.links.opened).toEqual([]);
  // Sets the screen's touch flag, which the first request takes away again; the second one finds
  // it cleared.
  fireEvent.pointerDown(pageOf(0).surface);
  await openMail();
  await openMail();
  expect(device.links.opened).toEqual(['mailto:a@shop.test']);

  // Not awaited yet, since the promise waits for the button pressed below.
  let answer = onDialog?.(dialog);
  await act(async () => {});
  screen.getByText('shop.test says');
  await tap('page_dialog_ok');
  expect(await answer).toBe(true);

  // Puts the shop's tab out of sight while its handlers are still at hand.
  await act(async () => void sl.get(browserTabsCubitToken).open('other.test'));
  answer = onDialog?.(dialog);
  // A hidden page gets `null` at once, without a dialog.
  expect(await answer).toBeNull();
  await act(async () => onNewWindow?.('https://bank.test/'));
  expect(sl.get(browserTabsCubitToken).state.active?.url).toBe('https://other.test/');
  // Leaves the screen but keeps the tabs, so the active page can now be asked about with nobody
  // looking at it.
  await act(async () => void router.maybePop());
  await act(() => new Promise((resolve) => setTimeout(resolve, 600)));
  await act(async () => pageOf(1).options.onNewWindow?.('https://bank.test/'));
  expect(sl.get(browserTabsCubitToken).state.active?.url).toBe('https://other.test/');
});

test('a window that a page opens is a tab after a touch only, and has the name of whoever can fill it', async () => {
  const tabs = sl.get(browserTabsCubitToken);
  // `what` is an address and, if given, whether a touch came before; `false` stands for a page
  // acting by itself.
  const open = (...what: Parameters<FakeWebView['openWindow']>) =>
    act(async () => pageOf(0).openWindow(...what));
  const bank = 'https://bank.test/';
  expect(await open(bank, false)).toBeNull();
  const window = (await open(bank)) ?? expect.fail('no window');
  // Changes the state of the new window and returns what the address bar then says.
  const named = async (change: Parameters<FakeWebView['show']>[0]) => {
    await act(async () => window.show(change));
    return view('browser_address')?.textContent;
  };
  // Before the window reports anything, the bar names its opener, which can still write into it.
  expect(view('browser_address')?.textContent).toBe('shop.test');
  // A blank page has no host of its own, so the bar takes the name from `site`.
  expect(await named({ url: 'about:blank', site: 'https://ad.test' })).toBe('ad.test');
  expect(await named({ url: bank, site: null })).toBe('bank.test');
  // With no site either, the host is empty and the warning stands alone, without its dot.
  expect(await named({ url: 'about:blank' })).toBe('Not secure');
  // Its opener is out of sight.
  expect(await open(bank)).toBeNull();
  // People go back to that one, which sends something to the window again.
  const front = async (url: string) => {
    await act(async () => void tabs.open(url));
    await act(async () => window.options.onFront?.());
    return tabs.state.active?.url;
  };
  // Its opener was on the screen, so the window may come forward.
  expect(await front(shop)).toBe('');
  // A link there leads on in the page that has opened it.
  await act(async () => pageOf(0).options.onFront?.());
  expect(tabs.state.active?.url).toBe(shop);
  // From a tab that has nothing to do with it, the same request changes nothing.
  expect(await front('https://other.test/')).toBe('https://other.test/');
  // Closes the unrelated tab that is still active; the empty string only satisfies the type.
  await act(async () => tabs.closeTab(tabs.state.activeId ?? ''));
  await act(async () => window.options.onClosed?.());
  // A window that closes itself loses its tab and its view, and the shop is left.
  expect([window.actions, tabs.state.tabs.map(({ url }) => url)]).toEqual([['close'], [shop]]);
});

test('a page asks nothing above the wallet’s own sheets: it would hear what people type there', async () => {
  const { onDialog, onList } = pageOf(0).options;
  // Opens a sheet of the wallet above the page.
  await tap('browser_address');
  const { promise: ended } = Promise.withResolvers<void>();
  // A dialog waits for the sheet to go, whereas the list below is answered with `null` right away.
  const answer = onDialog?.({ kind: 'prompt', message: 'Where to?', defaultText: 'home', ended });
  expect(await onList?.({ entries: [], ended })).toBeNull();
  expect(screen.queryByText('Where to?')).toBeNull();
  await act(async () => void router.maybePop());
  screen.getByText('Where to?');
  await tap('page_dialog_ok');
  // The default text comes back because nobody changed it.
  expect(await answer).toBe('home');
});

test('a tab that led to a file only goes again, and the page that opened it is back', async () => {
  const tabs = sl.get(browserTabsCubitToken);
  // This tab has shown a page, while the one opened next goes straight to a file.
  await act(async () => pageOf(0).show({ url: shop }));
  await act(async () => pageOf(0).options.onNewWindow?.(`${shop}bill`));
  await act(async () => pageOf(1).options.onFile?.());
  expect(sl.get(snackBarsToken).current?.message).toBe("Couldn't open that link.");
  expect(tabs.state.tabs.map(({ url }) => url)).toEqual([shop]);
  // The same report from a tab with a page of its own leaves that tab open.
  await act(async () => pageOf(0).options.onFile?.());
  expect(tabs.state.tabs).toHaveLength(1);
  // So does one whose address leads to another app.
  fireEvent.pointerDown(pageOf(0).surface);
  const window = await act(async () => pageOf(0).openWindow(`${shop}app`));
  await act(async () => expect(window?.options.mayOpen?.('chat:shop', true)).toBe(false));
  expect(device.links.opened).toEqual(['chat:shop']);
  expect(tabs.state.tabs.map(({ url }) => url)).toEqual([shop]);
});

test('whoever chose too much for a page hears why it got nothing', async () => {
  await act(async () => pageOf(0).options.onFilesTooLarge?.());
  expect(sl.get(snackBarsToken).current?.message).toBe('No more than 32 MB can be uploaded at once.');
});

test('a page that asks again and again can be closed, also when it changes its address in between', async () => {
  const { onDialog } = pageOf(0).options;
  for (const visit of [1, 2, 3]) {
    // Only the part after # changes, which must not make the page look like a new one.
    await act(async () => pageOf(0).show({ url: `${shop}#${visit}` }));
    void onDialog?.({
      kind: 'alert',
      message: 'Stay',
      defaultText: '',
      ended: Promise.withResolvers<void>().promise,
    });
    await act(async () => {});
    // Two alerts are answered; the third is left open so that its way out can be used.
    if (visit < 3) {
      await tap('page_dialog_ok');
      await act(() => new Promise((resolve) => setTimeout(resolve, 600)));
    }
  }
  await tap('page_dialog_close_tab');
  expect(sl.get(browserTabsCubitToken).state.isEmpty).toBe(true);
});
