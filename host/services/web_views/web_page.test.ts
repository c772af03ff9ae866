import { EventEmitter } from 'node:events';
import { expect, test } from 'vitest';
import type { WebInput, WebViewEvent } from '#/platform/web_views/web_views_host';
import type { DevToolsValues } from '../../browser/devtools_pipe';
import type { GivenFiles } from './given_files';
import type { PageTarget, WebBrowser } from './web_browser';
import { WebPage, type WebPageParts } from './web_page';

const partsOf = (browser: object, tell: (event: WebViewEvent) => void = () => {}): WebPageParts => ({
  browser: browser as WebBrowser,
  scripts: [],
  files: {} as GivenFiles,
  tell,
  hasCamera: false,
  onWindow: () => {},
});
const openPage = (url: string, ...parts: Parameters<typeof partsOf>) => WebPage.open(url, partsOf(...parts));
const newSession = () => Object.assign(new EventEmitter(), { call: async () => ({}) });

test('a page with frames of ever more sites ends before the computer has no memory left', async () => {
  const session = newSession();
  const frames: EventEmitter[] = [];
  const closed: string[] = [];
  const browser = {
    newPage: async () => ({ id: 'page', session }),
    session: () => frames[frames.push(newSession()) - 1],
    closePage: async (id: string) => closed.push(id),
  };
  await openPage('https://shop.test/', browser);
  const add = () =>
    session.emit('Target.attachedToTarget', { sessionId: 'frame', targetInfo: { type: 'iframe' } });

  for (let count = 0; count < 500; count += 1) {
    frames[count - 200]?.emit('end');
    add();
  }
  expect(closed).toEqual([]);
  add();
  expect(closed).toEqual(['page']);
});

test.each([
  ['loads one page after the other', 'differentDocument', ['page']],
  ['moves about in its own page', 'sameDocument', []],
])('a frame that %s without an end', async (_, navigationType, expected) => {
  const session = newSession();
  const closed: string[] = [];
  const closePage = async (id: string) => closed.push(id);
  await openPage('https://shop.test/', { newPage: async () => ({ id: 'page', session }), closePage });
  for (let count = 0; count < 600; count += 1) {
    session.emit('Page.frameStartedNavigating', { frameId: 'map', url: 'https://map.test/', navigationType });
  }
  expect(closed).toEqual(expected);
});

test('a press that another page was meant to get is kept for none', async () => {
  const pressed: unknown[] = [];
  const session = Object.assign(new EventEmitter(), {
    call: async (method: string, { type }: { readonly type?: string } = {}) => {
      if (method === 'Input.dispatchTouchEvent') {
        pressed.push(type);
      }
      return {};
    },
  });
  const browser = {
    newPage: async () => ({ id: 'page', session }),
    noteSeen: () => {},
    cameras: { takeBack: () => {} },
  };
  const page = await openPage('https://game.test/', browser);
  page.show({ width: 360, height: 640 });
  const come = (url: string) => session.emit('Page.frameNavigated', { frame: { id: 'page', url } });
  const draw = () => {
    const size = { deviceWidth: 360, deviceHeight: 640, pageScaleFactor: 1 };
    session.emit('Page.screencastFrame', { data: '', metadata: { ...size, timestamp: Date.now() / 1000 } });
    page.drawn();
  };
  const tap = () => {
    const time = Date.now();
    page.input({ kind: 'touch', phase: 'start', points: [{ id: 1, x: 9, y: 9 }], time });
    page.input({ kind: 'touch', phase: 'end', points: [], time });
    return pressed.splice(0);
  };

  come('https://game.test/');
  draw();
  expect(tap()).toEqual(['touchStart', 'touchEnd']);
  // An answer without a page leaves the one that is there.
  for (const [responseStatusCode, value, heard] of [
    [204, '', ['touchStart', 'touchEnd']],
    [200, 'attachment; filename=bill.pdf', ['touchStart', 'touchEnd']],
    [200, 'inline', ['touchEnd']],
  ] as const) {
    const request = { url: 'https://bank.test/', method: 'GET' };
    const answer = { responseStatusCode, responseHeaders: [{ name: 'Content-Disposition', value }] };
    session.emit('Fetch.requestPaused', { requestId: '1', frameId: 'page', request, ...answer });
    expect(tap()).toEqual(heard);
  }
  come('https://bank.test/');
  expect(tap()).toEqual(['touchEnd']);
  draw();
  expect(tap()).toEqual(['touchStart', 'touchEnd']);
  // It can't be reached for a while.
  const frame = { id: 'page', url: 'chrome-error://chromewebdata/', unreachableUrl: 'https://shop.test/' };
  session.emit('Page.frameNavigated', { frame });
  draw();
  expect(tap()).toEqual([]);
  come('https://shop.test/');
  expect(tap()).toEqual(['touchEnd']);
  draw();
  expect(tap()).toEqual(['touchStart', 'touchEnd']);
  page.show(null);
});

test('a page that hung shows nothing any more once another one has taken its place', async () => {
  let hangs = false;
  const hung = Object.assign(new EventEmitter(), {
    call: async (method: string) => (hangs && method === 'Runtime.evaluate' ? new Promise(() => {}) : {}),
  });
  const pages = [
    { id: 'game', session: hung },
    { id: 'bank', session: newSession() },
  ];
  const browser = { newPage: async () => pages.shift(), closePage: async () => {}, noteSeen: () => {} };
  const [, bank = expect.fail()] = pages;
  const seen: string[] = [];
  const page = await openPage(
    'https://game.test/',
    browser,
    (event) => event.kind === 'picture' && seen.push(String(Buffer.from(event.bytes))),
  );
  page.show({ width: 360, height: 640 });
  await new Promise((done) => setTimeout(done)); // It is on its way by then.
  hangs = true;
  await page.load('https://bank.test/');
  bank.session.emit('Page.frameNavigated', { frame: { id: 'bank', url: 'https://bank.test/' } });
  for (const { id, session } of [bank, { id: 'game', session: hung }]) {
    const metadata = {
      deviceWidth: 360,
      deviceHeight: 640,
      pageScaleFactor: 1,
      timestamp: Date.now() / 1000,
    };
    session.emit('Page.screencastFrame', { data: Buffer.from(id).toString('base64'), metadata });
  }
  expect(seen).toEqual(['bank']);
  page.show(null);
});

test('a page without a name asks people nothing', async () => {
  const session = newSession();
  const asked: string[] = [];
  const browser = { newPage: async () => ({ id: 'page', session }) };
  await openPage(
    'https://bank.test/',
    browser,
    (event) => event.kind === 'dialog' && asked.push(event.message),
  );
  session.emit('Page.frameNavigated', { frame: { id: 'page', url: 'https://bank.test/' } });
  for (const url of ['https://bank.test/', 'about:blank#login']) {
    session.emit('Page.navigatedWithinDocument', { frameId: 'page', url });
    session.emit('Page.javascriptDialogOpening', { url, type: 'prompt', message: url });
  }
  expect(asked).toEqual(['https://bank.test/']);
});

test('a page that nobody can name stands under no other’s name', async () => {
  const values = { origin: 'null', isMainFrame: true };
  const call = async (_: string, { functionDeclaration = '' }: DevToolsValues = {}) =>
    String(functionDeclaration).includes('next()')
      ? new Promise(() => {})
      : { executionContextId: 1, result: { objectId: 'world', value: values } };
  const session = Object.assign(new EventEmitter(), { call });
  const told: string[] = [];
  await openPage(
    'https://bank.test/',
    { newPage: async () => ({ id: 'page', session }), cameras: { takeBack: () => {} } },
    (event) => event.kind === 'state' && told.push(event.state.url),
  );
  for (const url of ['https://bank.test/', 'about:blank']) {
    session.emit('Page.frameNavigated', { frame: { id: 'page', url } });
  }
  await expect.poll(() => told).toEqual(['https://bank.test/', 'about:blank']);
});

test('people write where they have gone last, whatever the frame that they have left says later, until the page goes', async () => {
  const say = new Map<unknown, (isText: boolean) => void>();
  const session = Object.assign(new EventEmitter(), {
    call: async (method: string, values: DevToolsValues = {}) => {
      const { frameId, contextId, objectId, functionDeclaration } = values;
      if (method !== 'Runtime.callFunctionOn') {
        return { executionContextId: frameId, result: { objectId: contextId } };
      }
      if (!String(functionDeclaration).includes('next()')) {
        return { result: { value: { origin: 'https://shop.test', isMainFrame: objectId === 'page' } } };
      }
      const isText = await new Promise<boolean>((resolve) => say.set(objectId, resolve));
      return { result: { value: [['focus', isText]] } };
    },
  });
  const browser = { newPage: async () => ({ id: 'page', session }), cameras: { takeBack: () => {} } };
  const told: boolean[] = [];
  await openPage('https://shop.test/', browser, (event) => event.kind === 'focus' && told.push(event.isText));
  const come = async (frame: object) => {
    session.emit('Page.frameNavigated', { frame: { url: 'https://shop.test/', ...frame } });
    await new Promise((done) => setTimeout(done));
  };
  await come({ id: 'page' });
  await come({ id: 'card', parentId: 'page' });
  for (const [frame, isText] of [
    ['page', true],
    ['card', true],
    ['page', false],
  ] as const) {
    say.get(frame)?.(isText);
    await new Promise((done) => setTimeout(done));
  }
  expect(told).toEqual([true, true]);
  await come({ id: 'page' });
  expect(told).toEqual([true, true, false]);
});

test('a window says that its page is on the way, and asks for it again when people want to', async () => {
  const url = 'https://slow.test/';
  const asked: unknown[] = [];
  const session = Object.assign(new EventEmitter(), {
    call: async (method: string, values: DevToolsValues = {}) => {
      if (method === 'Page.navigate') {
        asked.push(values.url);
      }
      return {};
    },
  });
  const progress: number[] = [];
  const parts = partsOf(
    { follow: () => {} },
    (event) => event.kind === 'state' && progress.push(event.state.progress),
  );
  const window = { id: 'window', session } as unknown as PageTarget;
  const page = WebPage.inWindow(window, { url, isWanted: true, site: null }, parts);
  await expect.poll(() => progress).toEqual([0.1]);
  const start = { url, frameId: 'window', navigationType: 'differentDocument' };
  session.emit('Page.frameStartedNavigating', start);
  await page.go('nowhere');
  await page.go('again');
  expect(asked).toEqual([url]);
});

test.each([
  { input: { kind: 'touch', phase: 'end', points: [], time: 0 }, comes: true },
  { input: { kind: 'key', isDown: true, key: 'Enter', text: '\r' }, comes: true },
  { input: { kind: 'key', isDown: true, key: 'a', text: 'a' }, comes: false },
  { input: { kind: 'text', text: 'a' }, comes: false },
])('after $input the hidden page of the link comes to the front: $comes', async ({ input, comes }) => {
  const told: string[] = [];
  const [session, hidden] = [newSession(), newSession()];
  const targets = [
    { id: 'page', session },
    { id: 'bill', session: hidden },
  ];
  const browser = {
    newPage: async () => targets.shift(),
    noteSeen: () => {},
    cameras: { takeBack: () => {} },
    lastTouch: { origin: '', at: 0 },
  };
  const url = 'https://shop.test/';
  const page = await openPage(url, browser);
  await openPage(url, browser, ({ kind }) => told.push(kind));
  page.show({ width: 360, height: 640 });
  session.emit('Page.frameNavigated', { frame: { id: 'page', url } });
  hidden.emit('Page.frameNavigated', { frame: { id: 'bill', url } });
  const metadata = { deviceWidth: 360, deviceHeight: 640, pageScaleFactor: 1, timestamp: Date.now() / 1000 };
  session.emit('Page.screencastFrame', { data: '', metadata });
  page.drawn();

  page.input(input as WebInput);
  const link = { frameId: 'bill', url, disposition: 'currentTab', reason: 'anchorClick' };
  hidden.emit('Page.frameRequestedNavigation', link);
  hidden.emit('Page.frameStartedNavigating', { ...link, navigationType: 'differentDocument' });
  expect(told.includes('front')).toBe(comes);
});
