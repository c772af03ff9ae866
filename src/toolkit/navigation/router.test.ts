/*
 * Drives a Router without any view and reads back its stack, location and promised results. Every
 * router gets the same small route table, whose pages build to plain values, so drawing the top
 * route shows which page was found and with what match. The redirect promise and the log of
 * changes are shared by the tests and renewed before each one. Navigation takes effect before the
 * call returns unless a redirect is asynchronous, so most tests check the stack right after a call
 * and await only results.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { PageDefinition, RouteMatch } from './route_definition';
import { Router } from './router';

/**
 * The path doubles as name and as drawn content, so lists of names read as paths. What is in
 * `more` wins, because it is spread last.
 */
const page = (path: string, more: Partial<PageDefinition> = {}): PageDefinition => ({
  path,
  name: path,
  build: () => path,
  ...more,
});

/**
 * The redirect of "/splash" reads this variable when it runs, so each test waits for its own
 * promise.
 */
let slowRedirect = Promise.withResolvers<string | null>();
const changes: string[] = [];

function createRouter(start = '/'): Router {
  const router = new Router({
    routes: [
      page('/splash', { redirect: () => slowRedirect.promise }),
      page('/unlock'),
      page('/contacts'),
      page('/asset/:assetId', { build: (match) => match as unknown as string }),
      page('/hidden', { redirect: () => '/' }),
      page('/count/:number', {
        // Counts down one redirect at a time: "/count/5" arrives at "/count/0" after five, which
        // is still allowed, while "/count/6" would need a sixth and fails.
        redirect: ({ parameters: { number } }) => (number === '0' ? null : `/count/${Number(number) - 1}`),
      }),
      page('/broken', {
        redirect: () => {
          throw new RangeError('broken');
        },
      }),
      { name: 'shell', branches: [page('/'), page('/network')], buildFrame: () => null },
    ],
    buildError: ({ path }) => `nothing at ${path}`,
    observers: [({ kind, route }) => changes.push(`${kind} ${route.spec.name}`)],
  });
  // The start is itself a navigation that observers hear of. The log is emptied after it, so that
  // it holds only what a test does.
  router.go(start);
  changes.length = 0;
  return router;
}

const names = (router: Router) => router.routes.map(({ spec }) => spec.name);
const path = (router: Router) => router.location.value?.path;
/**
 * Pages found by location ignore the route passed here, since the router gives them their match
 * instead.
 */
const drawTop = (router: Router) => router.routes.at(-1)?.spec.build(router.routes[0] as never);
const showOverlay = (router: Router, name = 'sheet') =>
  router.present<number>({ kind: 'overlay', name, build: () => null });

beforeEach(() => {
  slowRedirect = Promise.withResolvers();
  changes.length = 0;
});

describe('locations', () => {
  test('a page gets its parameters, the query and the extra object', () => {
    const router = createRouter('/unlock');
    const extra = { id: 7 };
    // Without an asynchronous redirect the page is on the stack when push returns, so the result
    // needn't be awaited before drawing.
    void router.push('/asset/a%2Fb?mode=sell&asset=x%26y', extra);
    const { parameters, location, extra: given } = drawTop(router) as unknown as RouteMatch;
    // The escaped slash doesn't split the path: "a%2Fb" is one segment and is decoded afterwards.
    // The same holds for "%26" in the query.
    expect(parameters).toEqual({ assetId: 'a/b' });
    expect([...location.query]).toEqual([
      ['mode', 'sell'],
      ['asset', 'x&y'],
    ]);
    expect(given).toBe(extra);
  });

  test.each([
    ['/hidden', '/'],
    ['/network/', '/network'],
    ['/count/5', '/count/0'],
  ])('%s leads to %s', (location, target) => {
    expect(path(createRouter(location))).toBe(target);
  });

  test.each([
    ['/nowhere', null],
    ['/asset/', null],
    ['/count/6', /^RedirectLimitError: More than 5 redirects/],
    ['/broken', /^RangeError: broken/],
  ])('%s leads nowhere, and says so', (location, error) => {
    const report = vi.fn();
    vi.stubGlobal('reportError', report);
    const router = createRouter(location);
    expect(drawTop(router)).toMatch(/^nothing at /);
    // Turning a call's argument list into a string gives "RangeError: broken", which the patterns
    // match from its start. An unknown location is no error, so nothing may be reported for it.
    expect(report.mock.calls.map(String)).toEqual(error ? [expect.stringMatching(error)] : []);
    vi.unstubAllGlobals();
  });

  test('the first page shows until its redirect is decided', async () => {
    const router = createRouter('/splash');
    expect(path(router)).toBe('/splash');
    slowRedirect.resolve('/unlock');
    // go returns nothing that could be awaited, hence the polling.
    await vi.waitFor(() => expect(names(router)).toEqual(['/unlock']));
  });

  test('a redirect that ends after the app went elsewhere changes nothing', async () => {
    const router = createRouter('/unlock');
    // This push remembers the count of go calls, 1 after the start. The two below raise it to 3,
    // so both waiting redirects find another number than their own and give up.
    const result = router.push('/splash');
    router.go('/splash');
    router.go('/');
    slowRedirect.resolve('/unlock');
    expect(await result).toBeNull();
    expect(names(router)).toEqual(['shell']);
  });
});

describe('results', () => {
  test('push gives what the page is closed with', async () => {
    const router = createRouter();
    const result = router.push('/unlock');
    router.pop(true);
    expect(await result).toBe(true);
    expect(names(router)).toEqual(['shell']);
  });

  test('null for a page that is replaced or taken away with all others', async () => {
    const router = createRouter();
    // The order matters: replace takes the place of the topmost page, which is "/unlock" only once
    // push has run. The shell below it stays.
    const [first, second] = [router.push('/unlock'), router.replace('/contacts')];
    const sheet = showOverlay(router);
    expect(names(router)).toEqual(['shell', '/contacts', 'sheet']);
    router.go('/network');
    expect(await Promise.all([first, second, sheet.result])).toEqual([null, null, null]);
    expect(names(router)).toEqual(['shell']);
  });

  test('a route below others closes alone, and only once', async () => {
    const router = createRouter();
    const sheet = showOverlay(router);
    void router.push('/unlock');
    sheet.close(1);
    // By now the sheet is no longer in the stack, so the second result is dropped.
    sheet.close(2);
    expect(await sheet.result).toBe(1);
    expect(names(router)).toEqual(['shell', '/unlock']);
  });

  test('null for a page that leads into the shell: the app goes there', async () => {
    const router = createRouter();
    const [shell] = router.routes;
    void router.push('/unlock');
    // The redirect ends at "/", a branch of the shell. The router then goes there instead of
    // stacking a second copy, which also takes "/unlock" away.
    expect(await router.push('/hidden')).toBeNull();
    expect(router.routes).toEqual([shell]);
  });

  test('the first page can’t be closed', () => {
    const router = createRouter('/unlock');
    expect(router.routes[0]?.canPop).toBe(false);
    router.pop();
    expect(router.maybePop()).toBe(false);
    expect(names(router)).toEqual(['/unlock']);
  });
});

describe('the shell', () => {
  test('stays itself while the app goes from branch to branch, and ends when the app leaves it', () => {
    const router = createRouter();
    const [shell] = router.routes;
    const home = shell?.spec.shell?.current;
    void router.push('/unlock');
    router.go('/network');
    router.go('/');
    expect(router.routes).toEqual([shell]);
    // A branch's page is created once and kept in its shell, so coming back finds the same object.
    expect(shell?.spec.shell?.current).toBe(home);

    router.go('/unlock');
    router.go('/');
    // Leaving removed the old shell from the stack, so going back has to create another.
    expect(router.routes[0]).not.toBe(shell);
  });

  test('a branch is on top while it shows and nothing lies above the shell', () => {
    const router = createRouter();
    const shell = router.routes[0]?.spec.shell;
    const home = shell?.current;
    expect(home?.isTop).toBe(true);
    const sheet = showOverlay(router);
    expect(home?.isTop).toBe(false);
    sheet.close();
    if (shell) {
      router.selectBranch(shell, 1);
    }
    expect([home?.isTop, shell?.current?.isTop, path(router)]).toEqual([false, true, '/network']);
  });
});

test('overlays and pages without a location don’t change the location', () => {
  const router = createRouter();
  const heard = vi.fn();
  router.location.addListener(heard);
  showOverlay(router);
  void router.pushPage('scanner', () => null);
  expect(path(router)).toBe('/');
  // The location is assigned again after each change, but it is the same object as before, and
  // listeners aren't told.
  expect(heard).not.toHaveBeenCalled();
});

test('a barrier stays above what is opened later and is closed by its opener alone', () => {
  const router = createRouter();
  const barrier = router.present({ kind: 'barrier', name: 'barrier', build: () => null });
  void router.push('/unlock');
  void router.replace('/contacts');
  expect(names(router)).toEqual(['shell', '/contacts', 'barrier']);
  // Skips the barrier and closes "/contacts" beneath it, whereas maybePop refuses as long as a
  // barrier is on top.
  router.pop();
  expect(names(router)).toEqual(['shell', 'barrier']);
  expect(router.maybePop()).toBe(false);
  router.go('/unlock');
  expect(names(router)).toEqual(['/unlock', 'barrier']);
  barrier.close();
  expect(names(router)).toEqual(['/unlock']);
});

test('observers hear of every change', () => {
  const router = createRouter();
  void router.push('/unlock');
  void router.replace('/contacts');
  const sheet = showOverlay(router, 'one');
  showOverlay(router, 'two');
  sheet.close();
  router.pop();
  router.go('/unlock');
  // Within one change, removed routes come first, from the top down, then the change itself, then
  // "top" if another route is now on top. Closing "one" under "two" therefore gives a "remove"
  // without a "top".
  expect(changes).toEqual([
    'push /unlock',
    'top /unlock',
    'remove /unlock',
    'replace /contacts',
    'top /contacts',
    'push one',
    'top one',
    'push two',
    'top two',
    'remove one',
    'pop two',
    'top /contacts',
    'remove /contacts',
    'remove shell',
    'push /unlock',
    'top /unlock',
  ]);
});
