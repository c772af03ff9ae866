/*
 * Runs a small bridge against a fake wallet, fake preferences and simulated pages, and checks what
 * pages are answered, which events they hear and when a sheet opens. A page's request goes through
 * `handleRequest` to `dispatch`; a connect that needs a yes ends in `ask`, which records the sheet
 * in `asked` and its open answer in `answers`. The test then settles that answer by its place, so
 * it has to wait for the sheet first. `beforeEach` builds everything anew, so neither grants nor
 * refusals carry over from one test to the next.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { EthPermissionStore } from '#/core/dapps/dapp_permission_store';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { ProviderPages } from '../testing/provider_pages';
import type { DappCaller } from './dapp_caller';
import type { EthRpcRequest } from './eth_rpc_request';
import { ProviderBridge } from './provider_bridge';
import type { DappConnectRequest } from './provider_requests';

const shop = 'https://shop.example';

/** A chain with one method that needs the person, and one that takes until the test lets it go on. */
class SampleBridge extends ProviderBridge<WalletBase, { isShown(): boolean; askToConnect: typeof ask }> {
  /**
   * Stays open until a test resolves it, which keeps a request inside `exclusive` without a sheet.
   */
  readonly work = Promise.withResolvers<void>();

  protected override walletIn(wallet: WalletBase): WalletBase | null {
    return wallet.coin === CoinType.ethereum ? wallet : null;
  }

  protected override async dispatch(request: EthRpcRequest, caller: DappCaller): Promise<unknown> {
    const call = await this.openCall(caller);
    if (!call) {
      return [];
    }
    // `exclusive` comes before `connect` looks at the grants, so a second page of the site gets
    // the pending error while the first one's sheet is open.
    return this.exclusive(call, async () => {
      if (request.method === 'work') {
        await this.work.promise;
        // The page may have gone during the wait. Without this check it would still get the
        // address.
        call.requireCurrent();
      } else {
        await this.connect(call);
      }
      return [call.address];
    });
  }
}

let asked: DappConnectRequest[];
let answers: PromiseWithResolvers<boolean | null>[];
const ask = (request: DappConnectRequest) => {
  const answer = Promise.withResolvers<boolean | null>();
  asked.push(request);
  answers.push(answer);
  return answer.promise;
};
/**
 * A request passes several waits before its sheet opens, so the count can't be checked at once. It
 * has to match exactly: a sheet too many fails as well.
 */
const sheets = (count: number) => vi.waitFor(() => expect(asked).toHaveLength(count));

let session: WalletSessionManager;
let bridge: SampleBridge;
let preferences: FakePreferences;
let permissions: EthPermissionStore;
let pages: ProviderPages;

beforeEach(() => {
  asked = [];
  answers = [];
  session = new WalletSessionManager();
  // Before the bridge is built, which takes the wallet's id and generation in its constructor and
  // compares later session changes with them.
  session.begin('ethereum_1', FakeLifecycleWallet.opened(CoinType.ethereum));
  preferences = new FakePreferences();
  permissions = new EthPermissionStore(preferences);
  bridge = new SampleBridge(
    { session, permissions, tellElsewhere: () => {} },
    { name: 'Ethereum', permission: 'eth_accounts', tellsOfDisconnect: true },
  );
  pages = new ProviderPages(bridge);
  bridge.prompts.install({ isShown: () => true, askToConnect: ask });
});

const openPage = (...place: Parameters<ProviderPages['open']>) => pages.open(...place);

const address = 'ethereum-address';
const connected = { result: [address] };
const changed = { error: { code: 4900, message: 'Active wallet changed.' } };

test('a yes counts also when the disk is full', async () => {
  // The grant can't be written, but `grant` only logs that. The second connect finds the site in
  // the store's memory and opens no sheet.
  preferences.fail = () => new Error('ENOSPC');
  const page = await openPage();
  const answer = page.request('connect');
  await sheets(1);
  answers[0]?.resolve(true);
  expect(await answer).toEqual(connected);
  expect(await page.request('connect')).toEqual(connected);
  expect(asked).toHaveLength(1);
});
const rejected = { error: { code: 4001, message: 'User rejected the request.' } };
const pending = { error: { code: -32002, message: 'Request already pending. Please wait.' } };

test('a site is let in once, and all of its pages know it before the answer', async () => {
  const page = await openPage();
  const other = await openPage();
  const stranger = await openPage('https://stranger.example');
  const answer = page.request('connect');
  await sheets(1);
  expect(await other.request('connect')).toEqual(pending);
  answers[0]?.resolve(true);
  expect(await answer).toEqual(connected);
  expect(page.events).toEqual([{ event: 'accountsChanged', payload: [address] }]);
  expect(other.events).toEqual(page.events);
  expect(await other.request('connect')).toEqual(connected);
  expect(asked).toHaveLength(1);

  // The next document in the tab finds its account by itself.
  const later = await openPage(shop, page.tab);
  // Nobody waits for this event: it comes from the sync of the new document, not from an answer.
  await vi.waitFor(() => expect(later.events).toEqual(page.events));

  expect(await bridge.revoke(shop, address)).toBe(true);
  // The first event is the account from the sync. `revoke` waits until its own events are
  // delivered, so they can be checked right away.
  expect(later.events.slice(1)).toEqual([
    { event: 'accountsChanged', payload: [] },
    {
      event: 'disconnect',
      payload: { code: 4900, message: 'This site was disconnected from the wallet.' },
    },
  ]);
  expect(stranger.events).toEqual([]);
  expect(await bridge.revoke(shop, address)).toBe(false);
});

// The site has no grant yet, so `revoke` returns false here, but it raises the epoch and closes
// the sheet before it looks at the grants.
test.each([
  ['another wallet opens', () => session.begin('ethereum_2', FakeLifecycleWallet.opened(CoinType.ethereum))],
  ['the app locks', () => session.lock()],
  ['the site is disconnected', () => bridge.revoke(shop, address)],
  ['another profile is loaded', () => bridge.resetForProfile()],
])('%s: the sheet goes, and a late yes lets nobody in', async (_, change) => {
  const page = await openPage();
  const answer = page.request('connect');
  await sheets(1);
  await change();
  expect(await answer).toEqual(changed);
  expect(asked[0]?.isClosed).toBe(true);
  answers[0]?.resolve(true);
  // Gives the late yes time to run its course. Checked at once, the store would be empty even if
  // the yes still led to a grant.
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(permissions.all.size).toBe(0);
});

test('what a page asked for ends with the page, also while no sheet is open', async () => {
  const page = await openPage();
  const answer = page.request('work');
  // Another site, because a second request from the shop would only get the pending error.
  const asks = await openPage('https://other.example');
  const question = asks.request('connect');
  await sheets(1);
  page.leave();
  asks.leave();
  // An open sheet that goes with its page counts as a no, 4001. The work without a sheet fails at
  // `requireCurrent` instead, with 4900.
  expect(await question).toEqual(rejected);
  bridge.work.resolve();
  expect(await answer).toEqual(changed);
});

test('after three refusals in a row a tab gets no sheet for 30 s without a touch, whatever page it shows', async () => {
  const page = await openPage();
  for (const count of [1, 2, 3]) {
    const answer = page.request('connect');
    await sheets(count);
    // The second answer is null, a sheet that went without a choice. It counts like a no, so the
    // third refusal reaches the limit of 3.
    answers.at(-1)?.resolve(count === 2 ? null : false);
    expect(await answer).toEqual(rejected);
  }
  const nobodyWasAsked = {
    error: { code: -32005, message: 'Too many requests were rejected. Please try again.' },
  };
  expect(await page.request('connect')).toEqual(nobodyWasAsked);
  // A touch allows a sheet despite the three refusals. The next no uses it up and starts the 30 s
  // again.
  page.tab.surface.dispatchEvent(new Event('click'));
  const wanted = page.request('connect');
  await sheets(4);
  answers.at(-1)?.resolve(false);
  expect(await wanted).toEqual(rejected);
  // One millisecond short of the rest. The new page is of another site but in the same tab, which
  // is what the refusals are counted for.
  pages.clock.advance(29_999);
  expect(await (await openPage('https://next.example', page.tab)).request('connect')).toEqual(nobodyWasAsked);
  expect(asked).toHaveLength(4);
  pages.clock.advance(1);
  // After the rest the count starts over: these refusals make it 1 and 2, both below 3, so the
  // second sheet still opens.
  for (const count of [5, 6]) {
    const answer = page.request('connect'); // One refusal is no reason for the next rest.
    await sheets(count);
    answers.at(-1)?.resolve(false);
    expect(await answer).toEqual(rejected);
  }
});

// The http page has an origin and fails only when it wants to connect. The others are turned away
// before their request is even parsed.
test.each([
  ['http://shop.example', { code: 4100, message: 'Only HTTPS origins can connect to the wallet.' }],
  ['file://', { code: -32600, message: 'Unknown origin' }],
  [null, { code: -32600, message: 'Unknown origin' }],
])('a page of %s is not let in', async (origin, error) => {
  expect(await (await openPage(origin)).request('connect')).toEqual({ error });
  expect(asked).toEqual([]);
});

test('another tab than the one on the screen asks nobody', async () => {
  bridge.prompts.install({ isShown: () => false, askToConnect: ask });
  expect(await (await openPage()).request('connect')).toEqual({
    error: { code: 4900, message: 'The wallet is not available.' },
  });
});

test('a page that sends one megabyte after the other leaves time for everybody else', async () => {
  const page = await openPage();
  // Granted beforehand, so no sheet is needed and the times below show only how long large
  // payloads are held back.
  await permissions.grant(shop, address, ['eth_accounts']);
  const started = performance.now();
  const large = [1, 2, 3].map(() => page.request('connect', ['x'.repeat(500_000)]));
  // Sent after the large ones, yet answered before their pauses are over.
  expect(await page.request('connect')).toEqual(connected);
  expect(performance.now() - started).toBeLessThan(200);
  await Promise.all(large);
  expect(performance.now() - started).toBeGreaterThan(290);
});
