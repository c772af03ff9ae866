// @vitest-environment happy-dom
import { act, cleanup, fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectivityMonitor, connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { RouteLocation } from '#/toolkit/navigation/route_location';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { RampSession } from '../domain/ramp_session';
import MoonPayWidgetPage from './moon_pay_widget_page';
import { openProviderPage } from './open_provider_page';

/**
 * The widget's page, the pushed route and the expected return address below take their values from
 * this one order.
 */
const session = new RampSession({
  flow: 'buy',
  url: 'https://buy.pay.test/?signature=secret',
  returnUrl: 'https://wallet.test/done',
  externalTransactionId: 'order',
  currencyCode: 'btc',
  assetId: 'bitcoin:native',
  walletAddress: 'bc1q',
  amount: '100',
  fiat: 'usd',
});

let device: FakeDevice;
let router: Router;
/**
 * Settles only when the page's route closes, so the tests await it last.
 */
let result: ReturnType<typeof openProviderPage>;
// The page asks the locator for the device, the connectivity monitor and the snack bars while it
// renders, so all three are registered before the route is pushed.
beforeEach(async () => {
  device = createFakeDevice();
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(snackBarsToken, new SnackBars());
  sl.registerSingleton(connectivityMonitorToken, new ConnectivityMonitor(device.connectivity));
  router = showPages({
    '/': () => null,
    '/moonpay': () => (
      <MoonPayWidgetPage location={new RouteLocation('/moonpay')} parameters={{}} extra={session} />
    ),
  });
  // The promise is kept and not returned: act would wait for it, and it stays open as long as the
  // page does.
  await act(async () => {
    result = openProviderPage(router, session);
  });
  // With canGoBack the web page has a history of its own, which the test of the way back needs.
  await act(async () => page().show({ url: session.url, canGoBack: true }));
});
afterEach(async () => {
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  sl.reset();
});

/**
 * Looked up at each call, since the views exist only once the page has been opened. The first view
 * is the order's page, not a window that it opened.
 */
const page = () => device.webViews.views[0] ?? expect.fail('no page');
/** Says what came of it. */
const goBack = async () => {
  await act(async () => void router.maybePop());
  // Actions add up over a test. Two routes mean that MoonPay's page is still open over the start
  // page, one that it has closed.
  return [page().actions, router.routes.length];
};
const tap = (key: string) =>
  act(async () => {
    fireEvent.click(document.querySelector(`[data-key="${key}"]`) ?? expect.fail(`no ${key}`));
  });

test('a window lies over the page until it closes, and the page comes back with what MoonPay says', async () => {
  const url = 'https://bank.test/';
  await act(async () => page().openWindow(url)?.show({ url }));
  const [main, popup] = [page().surface, document.querySelectorAll('[data-takes-keys]')[1]];
  // The popup has to exist for its null: a missing one would give undefined.
  expect([main.closest('[hidden]') !== null, popup?.closest('[hidden]')]).toEqual([true, null]);
  // Each page gets a field that counts the key presses reaching it, the main page first.
  const keys = [main, popup].map((surface) => {
    const onKeyDown = vi.fn();
    surface?.appendChild(document.createElement('textarea')).addEventListener('keydown', onKeyDown);
    return onKeyDown;
  });
  const close = document.querySelector<HTMLElement>('[data-key="moonpay_popup_close"]') ?? expect.fail();
  // The button belongs to the app, so a key pressed on it has to be passed on, and only the
  // visible window may get it.
  close.focus();
  fireEvent.keyDown(close, { key: 'End' });
  expect(keys.map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
  await tap('moonpay_popup_close');
  expect(main.closest('[hidden]')).toBeNull();
  // An address that starts with the order's return address ends the order. Its query becomes the
  // result, so transactionId=7 comes back as '7'.
  await act(async () => void page().options.mayOpen?.(`${session.returnUrl}?transactionId=7`, true));
  expect(await result).toMatchObject({ transactionId: '7' });
  expect(router.routes).toHaveLength(1);
});

test('the way back leads through the page, and out of it when nobody sees the page', async () => {
  expect(await goBack()).toEqual([['back'], 2]);
  device.connectivity.change('none');
  await act(() => sl.get(connectivityMonitorToken).recheck());
  // The list still holds the one 'back' from before: the covered page wasn't asked again, and the
  // route closed with null.
  expect(await goBack()).toEqual([['back'], 1]);
  expect(await result).toBeNull();
});

test('a link that no app takes says so', async () => {
  // The device now reports that it opened nothing, which is what leads to the snack bar.
  device.links.answer = false;
  await act(async () => void page().options.mayOpen?.('bank://pay', true));
  expect(sl.get(snackBarsToken).current?.message).toBe("Couldn't open that link.");
});
