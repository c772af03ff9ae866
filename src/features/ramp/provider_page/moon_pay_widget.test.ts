// @vitest-environment happy-dom
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { AppLogger } from '#/core/utils/logger';
import { FakeCamera } from '#/platform/camera/fake_camera';
import { FakeAppLifecycle } from '#/platform/lifecycle/fake_app_lifecycle';
import { FakeWebViews } from '#/platform/web_views/fake_web_views';
import type { WebCaptureRequest } from '#/platform/web_views/web_views';
import type { RampReturn } from '../domain/ramp_return';
import { MoonPayWidget } from './moon_pay_widget';

const site = 'https://buy.pay.test';
const returnUrl = 'https://wallet.test/done';
/**
 * Differs from returnUrl by a slash and a query, and must still be taken for it.
 */
const returned = `${returnUrl}/?transactionId=7&depositWalletAddress=secret`;

let results: (RampReturn | null)[];
let opened: string[];
let blocked: number;
/**
 * The screen reads it anew at each question, so a test can cover the page while one is still open.
 */
let isOnTop: boolean;
let camera: FakeCamera;
let lifecycle: FakeAppLifecycle;
let webViews: FakeWebViews;
let widget: MoonPayWidget;
let warnings: string[];

// Makes buy.pay.test count as MoonPay's page, and bank.test as a stranger's.
beforeAll(() => Env.load(async () => 'MOONPAY_HOST=pay.test'));
afterAll(() => Env.load(async () => ''));
beforeEach(() => {
  results = [];
  opened = [];
  blocked = 0;
  isOnTop = true;
  warnings = [];
  vi.spyOn(AppLogger, 'w').mockImplementation((line) => void warnings.push(line));
  camera = new FakeCamera();
  lifecycle = new FakeAppLifecycle();
  webViews = new FakeWebViews();
  widget = new MoonPayWidget({
    session: { url: `${site}/order?signature=secret`, returnUrl },
    webViews,
    camera,
    lifecycle,
    screen: {
      isOnTop: () => isOnTop,
      finish: (result) => results.push(result),
      showDialog: async () => true,
      showList: async () => null,
      openExternally: (url) => opened.push(url),
      tellCameraBlocked: () => {
        blocked += 1;
      },
    },
  });
  // Each test begins with a page that has fully come: progress 1 ends the loading state.
  widget.start();
  page().show({ url: `${site}/order`, progress: 1 });
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => widget.close();
});

function page() {
  const [view] = webViews.views;
  if (!view) {
    throw new Error('No page is open.');
  }
  return view;
}

const coverPage = () => {
  isOnTop = false;
};
/**
 * False means that the view must not load the address, even if the widget has handed it to another
 * app.
 */
const goTo = (url: string, isMainFrame = true) => page().options.mayOpen?.(url, isMainFrame);

test('covers the page until it has come, and says when it doesn’t, until it does', () => {
  const { state } = widget;
  expect([state.isLoading, state.hasFailed]).toEqual([false, false]);
  // The address carries a secret, and the warning expected below has just the code in it.
  const failure = { kind: 'unreachable', url: `${site}/order?secret`, code: 'ERR_FAILED' } as const;
  page().show({ url: failure.url, failure });
  expect(widget.state.hasFailed).toBe(true);
  expect(warnings).toEqual(['MoonPay: load failed: ERR_FAILED']);
  widget.retry();
  expect(page().actions).toEqual(['reload']);
  // The view still tells of the old failure while it loads.
  page().show({ progress: 0.1 });
  // States with a progress below 1 are passed over, so the old failure can't bring the notice back
  // during the new try.
  expect([widget.state.hasFailed, widget.state.isLoading]).toEqual([false, true]);
  page().show({ progress: 1, failure: null });
  expect([widget.state.hasFailed, widget.state.isLoading]).toEqual([false, false]);
  page().show({ failure: { ...failure, kind: 'noBrowser' } });
  expect([widget.state.hasFailed, widget.state.needsBrowser]).toEqual([true, true]);
});

test.each<[string, () => unknown]>([
  ['a redirect', () => expect(goTo(returned)).toBe(false)],
  ['a change of its own address', () => page().show({ url: returned })],
  ['a new window', () => expect(page().openWindow(returned)).toBeNull()],
  ['a redirect in a window', () => page().openWindow()?.options.mayOpen?.(returned, true)],
])('the return address ends the page once, whoever tells of it first: %s', (_name, come) => {
  come();
  expect(results).toMatchObject([{ transactionId: '7', depositWalletAddress: 'secret' }]);
  // Later news of the return, and leaving by hand, must not add a second result to the first.
  goTo(returned);
  page().show({ url: `${returned}&again` });
  widget.finish(null);
  expect(results.length).toBe(1);
  // After the end the widget doesn't take the window, so the fake has no view to give.
  expect(page().openWindow(site)).toBeNull();
  expect(warnings).toEqual([]);
});

test('only links of the page itself go to other apps', () => {
  // A phone number asked for by the page goes out. The same kind of request from a frame inside it
  // doesn't, nor does an installer link from the page itself.
  expect([
    goTo('tel:+41'),
    goTo('bank://x', false),
    goTo('itms-services://x'),
    goTo('https://bank.test'),
  ]).toEqual([false, false, false, true]);
  expect(opened).toEqual(['tel:+41']);
  expect(results).toEqual([]);
});

test('a window says when its page doesn’t come', () => {
  const popup = page().openWindow('https://bank.test/pay');
  const told = () => [widget.state.popup?.isLoading, widget.state.popup?.failure?.kind];
  popup?.show({ url: 'about:blank', progress: 1 });
  // The blank page is complete, but the window was opened for a web address that hasn't come yet.
  expect(told()).toEqual([true, undefined]);
  const failure = { kind: 'unreachable', url: 'https://bank.test/pay', code: '' } as const;
  popup?.show({ url: failure.url, failure });
  expect(told()).toEqual([false, 'unreachable']);
  popup?.show({ progress: 0.1 });
  // A failure together with a progress below 1 means a new try, so it counts as loading.
  expect(told()[0]).toBe(true);
  popup?.show({ progress: 0.7, failure: null });
  // Once the web address is there, 0.7 is enough: unlike the main page, a window isn't covered
  // until progress 1.
  expect(told()).toEqual([false, undefined]);
  // This one is filled by its opener.
  page().openWindow()?.show({ url: 'about:blank', progress: 0 });
  expect(told()).toEqual([false, undefined]);
});

test('the way back closes the window, then leads through the page, then out of it', () => {
  page().show({ canGoBack: true });
  const first = page().openWindow('https://bank.test');
  const second = page().openWindow();
  // There is room for one window, so opening the second closes the first.
  expect([first?.actions, widget.state.popup?.view === second]).toEqual([['close'], true]);
  // The first window tells late that it has closed. It is no longer the current one, so the second
  // must stay.
  first?.options.onClosed?.();
  expect(widget.state.popup?.view).toBe(second);
  widget.goBack();
  expect([second?.actions, widget.state.popup, page().actions]).toEqual([['close'], null, []]);
  widget.goBack();
  expect(page().actions).toEqual(['back']);
  page().show({ canGoBack: false });
  widget.goBack();
  expect(results).toEqual([null]);
  page().openWindow();
  widget.close();
  // The window asked for after the end was not opened, so closing the widget has just the page
  // left to close.
  expect(page().actions).toEqual(['back', 'close']);
});

const ask = (
  change: Partial<WebCaptureRequest> & { readonly origin?: string | null } = {},
  view = page(),
) => {
  // The default steps in for undefined only, so a null origin reaches the widget as null.
  const { origin = site, ...request } = change;
  // Resolving it tells the widget that the asking frame is gone.
  const ended = Promise.withResolvers<void>();
  const caller = { origin, isMainFrame: true, ended: ended.promise, evaluate: async () => null };
  const answer = view.options.onCapture?.({ resources: ['camera'], pageOrigin: site, caller, ...request });
  return { answer, end: ended.resolve };
};

test('MoonPay sees through the camera, and nobody else', async () => {
  expect(await ask().answer).toBe(true);
  const popup = page().openWindow(`${site}/papers`);
  expect(await ask({}, popup ?? undefined).answer).toBe(true);
  expect(await ask().answer).toBe(false); // It lies below the window.
  widget.closePopup();

  const strangers = [
    { origin: 'https://bank.test' },
    { origin: null },
    { pageOrigin: 'https://evil.test' },
    { pageOrigin: null },
    { resources: ['camera', 'microphone'] as const },
    { resources: [] },
  ];
  // Watched from here on, after the granted requests above, to show that strangers are turned away
  // before the camera is even consulted.
  const permission = vi.spyOn(camera, 'permission');
  for (const stranger of strangers) {
    expect(await ask(stranger).answer).toBe(false);
  }
  expect(permission).not.toHaveBeenCalled();
  expect(warnings).toContain('MoonPay: denied camera,microphone for buy.pay.test');
  coverPage();
  expect(await ask().answer).toBe(false);
});

// Each change comes while the system's question is open. Where a window opens and closes, or the
// app leaves and returns, everything looks as before at the end; just the raised generation of the
// CaptureWindow tells that the request is stale.
test.each<[string, (end: () => void) => unknown]>([
  ['the page goes on', () => goTo('https://bank.test')],
  ['the page changes its address', () => page().show({ url: `${site}/next` })],
  ['the frame goes', (end) => end()],
  ['a window opens', () => page().openWindow(site)],
  ['a window opens and closes', () => [page().openWindow(site), widget.closePopup()]],
  [
    'the app goes out of sight and comes back',
    () => [lifecycle.moveTo('paused'), lifecycle.moveTo('resumed')],
  ],
  ['the page is closed', () => widget.finish(null)],
  ['another screen lies above it', () => coverPage()],
])('a yes to the camera comes too late when %s', async (_name, change) => {
  camera.state = 'undecided';
  const decision = Promise.withResolvers<void>();
  const isAsked = Promise.withResolvers<void>();
  // Stands for the system's question: it stays open until the test decides, and then the
  // permission is granted.
  vi.spyOn(camera, 'open').mockImplementation(async () => {
    isAsked.resolve();
    await decision.promise;
    camera.state = 'granted';
    return { stream: new MediaStream(), hasTorch: false, setTorch: async () => {}, close: () => {} };
  });
  const { answer, end } = ask();
  // Without this wait the change would come before the question, and the camera would not be
  // opened at all.
  await isAsked.promise;
  change(end);
  decision.resolve();
  expect(await answer).toBe(false);
});

test('an app that may not use the camera says so', async () => {
  camera.state = 'denied';
  expect(await ask().answer).toBe(false);
  expect(blocked).toBe(1);
  // Opening the camera fails here and leaves the permission undecided, which denies the request
  // but isn't worth a notice.
  camera.state = 'undecided'; // There is none.
  expect(await ask().answer).toBe(false);
  expect(blocked).toBe(1);
  // Who asks without end buries nobody under it.
  camera.state = 'denied';
  await Promise.all(Array.from({ length: 30 }, () => ask().answer));
  // The notice draws on the same allowance as the page's dialogs, two between touches. The first
  // request took one, so of these thirty just one more gets through.
  expect(blocked).toBe(2);
});

test('a page can hold nobody back with questions', async () => {
  const say = () =>
    page().options.onDialog?.({
      kind: 'confirm',
      message: 'Stay',
      defaultText: '',
      ended: Promise.withResolvers<void>().promise,
    });
  // The third dialog is answered with null without being shown, as the count has passed two. A
  // touch sets it back to zero.
  expect([await say(), await say(), await say()]).toEqual([true, true, null]);
  widget.noteTouch();
  expect(await say()).toBe(true);
});
