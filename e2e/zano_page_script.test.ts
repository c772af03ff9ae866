/*
 * Runs the script that the binding injects into pages in a real browser, with the wallet's side
 * replaced by one exposed function. A request made in the page passes through the script to
 * `callWallet`, which records its arguments in `calls` and returns whatever `answer` gives. Both
 * are reset before each test, so a test sets its own `answer` after that and before it asks.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { CompanionTabBinding } from '#/features/dapps/zano/companion_tab_binding';
import { FakeClock } from '#/platform/clock/fake_clock';
import { launchBrowser } from './driver/browser';

let browser: Browser;
let page: Page;
/** What reached the wallet: the handler's name, the token, and the request. */
let calls: unknown[][];
let answer: () => Promise<string>;

beforeAll(async () => {
  browser = await launchBrowser();
});
afterAll(() => browser.close());

beforeEach(async () => {
  calls = [];
  // 2^53 - 1 is the last integer that a number holds safely and must arrive as one; 2^53 must
  // arrive as a bigint, and the quoted digits must stay a string.
  answer = async () => '{"data":[9007199254740991,9007199254740992,-1.5e3,"9007199254740993"]}';
  const { userScripts } = new CompanionTabBinding({
    bridge: { handleRequest: async () => '' },
    clock: new FakeClock(),
    tabId: 'tab',
    bridgeToken: 'token',
  });
  page = await browser.newPage();
  await page.exposeFunction('callWallet', (...values: unknown[]) => {
    calls.push(values);
    return answer();
  });
  // The script goes in twice, and the event test below still expects a single call. An init script
  // runs only on later navigations, so `goto` has to come after it.
  await page.addInitScript(
    `((callHandler) => { ${userScripts[0]}\n${userScripts[0]} })((...values) => callWallet(...values))`,
  );
  await page.goto('data:text/html,<title>Shop</title>');
  return () => page.close();
});

const inPage = (script: string) => page.evaluate(script);

test('integers of any size keep their digits both ways, whatever the page has made of them', async () => {
  await inPage('BigInt.prototype.toJSON = function () { return "lost" }');
  expect(
    await inPage('zano.request("TRANSFER", { amount: 2n ** 64n, list: [undefined, 1.5] }, 5000)'),
  ).toEqual({
    data: [9007199254740991, 9007199254740992n, -1500, '9007199254740993'],
  });
  const [[name, token, payload]] = calls as [string[]];
  expect([name, token]).toEqual(['zanoCompanionRequest', 'token']);
  // Matched as raw text, since parsing it would round 2^64.
  expect(payload).toMatch(
    /^\{"method":"TRANSFER","listenerID":"[A-Za-z]{16}","timeout":5000,"amount":18446744073709551616,"list":\[null,1.5\]\}$/,
  );
});

test('pages that speak by events are answered by events', async () => {
  const script = `new Promise((resolve) => {
    document.addEventListener('zano_response_mine', ({ detail }) => resolve(detail));
    document.dispatchEvent(new CustomEvent('zano_request', { detail: { method: 'GET_WALLET_DATA', listenerID: 'mine' } }));
  })`;
  answer = async () => '{"data":{"alias":""}}';
  expect(await inPage(script)).toEqual({ data: { alias: '' } });
  expect(calls).toHaveLength(1);
});

// Bad requests and bridge failures resolve to an object with `error`, while a timeout rejects,
// hence `catch(String)`. The late replies take 50 ms, so a timer that fired at once would beat
// them.
test.each<readonly [script: string, expected: unknown, reply: () => Promise<string>]>([
  ['zano.request("A", { self: window })', { error: 'Unserializable request' }, async () => '1'],
  ['zano.request("A")', { error: 'Malformed bridge response' }, async () => '{'],
  ['zano.request("A")', { error: 'gone' }, () => Promise.reject(new Error('gone'))],
  [
    'zano.request("A", {}, 30).catch(String)',
    'Error: Request timeout exceeded',
    () => new Promise<never>(() => {}),
  ],
  // A timer of the browser would end them at once.
  ...[2 ** 31, -1].map(
    (timeout) =>
      [
        `zano.request("A", {}, ${timeout}).catch(String)`,
        'late',
        () => new Promise<string>((resolve) => setTimeout(() => resolve('"late"'), 50)),
      ] as const,
  ),
])('%s gives %s', async (script, expected, reply) => {
  answer = reply;
  expect(await inPage(script)).toEqual(expected);
});
