/*
 * Drives the bridge as pages would: `newCompanion` gives a wallet, a clock and a prompter that
 * collects the sheets in `app.asked`, and each test answers them with `app.answer`. The tests
 * follow a request from its refusal without a sheet, through access and spending, to what happens
 * when the page, the wallet or the patience ends in between. What counts is both the answer that
 * the page reads and whether anything was asked, granted or paid.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { CoinType } from '#/core/coins/coin_type';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { newCompanion, shop } from '../testing/new_companion';

let app: ReturnType<typeof newCompanion>;

beforeEach(() => {
  app = newCompanion();
});

/**
 * Counts the sheets since the test began, closed ones included, so the expected number only grows.
 */
const sheets = (count: number) => vi.waitFor(() => expect(app.asked).toHaveLength(count));
/** All that needs no answer from outside. */
const pass = () => new Promise((resolve) => setTimeout(resolve, 5));
const payment = { destination: 'Zx1', amount: '1.5' };
const rejected = { error: 'User rejected the access request' };
const denied = { error: 'Request denied by user' };
const resting = { error: 'Too many requests were denied' };

// The rows stop at different stages: the shape of the payload, methods kept from pages, the
// origin, and the permissions named. In the last row one unknown type spoils the whole request,
// although "general" beside it is known.
test.each([
  ['["method"]', shop, 'Malformed request'],
  ['{"method":""}', shop, 'Malformed request'],
  ['{', shop, 'Malformed request'],
  ['{"method":"GET_WALLETS"}', shop, 'Unauthorized request'],
  ['{"method":"GET_WALLET_DATA"}', null, 'Unknown origin'],
  ['{"method":"GET_WALLET_DATA"}', 'file://', 'Unknown origin'],
  ['{"method":"GET_WALLET_DATA"}', 'http://shop.example', 'Only HTTPS origins are allowed'],
  ['{"method":"REQUEST_ACCESS","permissions":[]}', shop, 'Invalid or empty permissions'],
  [
    '{"method":"REQUEST_ACCESS","permissions":[{"type":"general"},{"type":"all"}]}',
    shop,
    'Invalid or empty permissions',
  ],
])('%s from %s is refused without a sheet', async (payload, origin, error) => {
  expect(JSON.parse(await app.openPage(origin).send(payload))).toEqual({ error });
  expect(app.asked).toEqual([]);
});

test('a site sees only what it was let, after it was let', async () => {
  // 2 ** 60 is more than a JavaScript number holds exactly, so the balance has to come through as
  // a bigint and reach the page with all its digits.
  app.wallet.engineReplies.set('getWalletInfoRaw', {
    wi: { balances: [{ asset_info: { asset_id: zanoAssetId }, total: 2n ** 60n, unlocked: 5 }] },
  });
  const page = app.openPage('http://localhost:3000');
  const data = page.request('GET_WALLET_DATA');
  await sheets(1);
  expect(app.asked[0]).toMatchObject({
    requester: { host: 'localhost:3000', address: 'zano-address' },
    permissions: ['general'],
  });
  app.answer(true);
  expect(await data).toEqual({ data: { address: 'zano-address', alias: '' } });

  const balance = page.request('GET_WALLET_BALANCE');
  await sheets(2);
  // The sheet names all that the method needs, also "general", which the site has already.
  expect(app.asked[1]).toMatchObject({ permissions: ['general', 'balance'] });
  app.answer(true);
  expect(await balance).toMatchObject({ data: { result: { balance: 2n ** 60n, unlocked_balance: 5 } } });
  expect(await page.request('GET_PERMISSIONS')).toEqual({ data: ['general', 'balance'] });
  // The same method now answers with more than before, since the site may see the balance. 2 ** 60
  // with 12 decimals is 1152921.504606846976.
  expect(await page.request('GET_WALLET_DATA')).toMatchObject({ data: { balance: '1152921.504606846976' } });
  expect(await page.request('MINE')).toEqual({ error: 'Unknown method: MINE' });
  // Grants are looked up by origin, so those of localhost:3000 don't count for a page from
  // elsewhere.
  expect(await app.openPage().request('GET_PERMISSIONS')).toEqual({ data: [] });
});

// Asking for one's permissions isn't an error when a wallet of another coin is open: there are
// just none.
test('without a Zano wallet there is nothing to ask', async () => {
  app.sessions.begin('monero_1', FakeLifecycleWallet.opened(CoinType.monero));
  const page = app.openPage();
  expect(await page.request('GET_PERMISSIONS')).toEqual({ data: [] });
  expect(await page.request('GET_WALLET_DATA')).toEqual({ error: 'Wallet is not available' });
});

test('a request ends with its page, and a late yes to it pays nothing', async () => {
  await app.trust();
  const page = app.openPage();
  const answer = page.request('TRANSFER', payment);
  await sheets(1);
  page.leave();
  expect(await answer).toEqual(denied);
  expect(app.asked[0]?.isClosed).toBe(true);
  app.answer(true);
  // Gives the late yes time to take effect, or the empty list of orders would prove nothing.
  await pass();
  expect(app.orders()).toEqual([]);

  // The next page of the same tab asks anew; what the last one still had on its way opens no sheet there.
  expect(await page.request('TRANSFER', payment)).toEqual(denied);
  expect(app.asked).toHaveLength(1);
});

test('a tab shows one sheet at a time, and after three refusals in a row none for 30 s', async () => {
  await app.trust();
  const page = app.openPage();
  // Each round sends 50 requests at once. One gets the sheet and is denied, the other 49 read that
  // a request is pending, and the three rounds together open three sheets.
  for (const count of [1, 2, 3]) {
    const flood = Array.from({ length: 50 }, () => page.request('TRANSFER', payment));
    await sheets(count);
    await pass();
    expect(app.asked).toHaveLength(count);
    // The second sheet is closed without a choice, and this counts towards the three as a no does.
    app.answer(count === 2 ? null : false);
    const answers = await Promise.all(flood);
    expect(answers.filter(({ error }) => error === denied.error)).toHaveLength(1);
    expect(answers.filter(({ error }) => error === 'Request already pending')).toHaveLength(49);
  }
  // One millisecond short of the 30 s.
  app.clock.advance(29_999);
  expect(await page.request('TRANSFER', payment)).toEqual(resting);
  // The rest belongs to the tab: another site that opens in it has to wait as well, while the new
  // tab below may ask at once.
  const next = app.openPage('https://next.example', page.tab);
  expect(await next.request('GET_WALLET_DATA')).toEqual(resting);
  expect(app.asked).toHaveLength(3);

  const other = app.openPage().request('TRANSFER', payment);
  await sheets(4);
  app.answer(false);
  expect(await other).toEqual(denied);

  // Now the 30 s are full, and the fifth sheet is the fourth of the two tabs' refused ones plus
  // this one.
  app.clock.advance(1);
  const later = page.request('TRANSFER', payment);
  await sheets(5);
  app.answer(true);
  expect(await later).toMatchObject({ data: { result: { tx_hash: 'paid' } } });
});

test('of two requests at once the second waits for the first', async () => {
  const page = app.openPage();
  const answers = Promise.all([page.request('GET_WALLET_DATA'), page.request('TRANSFER', payment)]);
  // Two sheets, not three: the first grants "general", and the transfer finds it granted when its
  // turn comes, so it goes straight to the question about the payment.
  for (const count of [1, 2]) {
    await sheets(count);
    app.answer(true);
  }
  expect(await answers).toMatchObject([{ data: {} }, { data: { result: { tx_hash: 'paid' } } }]);
});

test('what waits for another question ends with the patience of its page', async () => {
  await app.trust();
  const page = app.openPage();
  const answers = [{}, { timeout: 30_000 }].map((limit) =>
    page.request('TRANSFER', { ...payment, ...limit }),
  );
  await sheets(1);
  // Both have waited 30,000 ms by now. The first named no limit and is paid; the second has 0 ms
  // left when its turn comes and ends without a sheet.
  app.clock.advance(30_000);
  app.answer(true);
  expect(await Promise.all(answers)).toMatchObject([{ data: {} }, { error: 'Timeout exceeded' }]);
  expect(app.asked).toHaveLength(1);
});

test('whoever was about to press a sheet that went by itself sees that before the next one lies there', async () => {
  await app.trust();
  const page = app.openPage();
  expect(await page.request('TRANSFER', { ...payment, timeout: 20 })).toEqual({ error: 'Timeout exceeded' });
  // A thousand times the amount of the sheet before, so a press meant for that one would be costly
  // here.
  const next = page.request('TRANSFER', { ...payment, amount: '1500' });
  // Half a second later the next sheet still isn't there; it has to come within the 10 s that
  // follow.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(app.asked).toHaveLength(1);
  await vi.waitFor(() => expect(app.asked).toHaveLength(2), 10_000);
  app.answer(false);
  expect(await next).toEqual(denied);
});

test('a site that was disconnected gets nothing for what it had asked before', async () => {
  await app.trust();
  const page = app.openPage();
  // Holds the first read inside the engine, past its access check. The second waits behind it and
  // is checked only after the site was disconnected.
  const reading = app.wallet.holdNext('getWalletInfoRaw');
  const [, balance] = [1, 2].map(() => page.request('GET_WALLET_BALANCE'));
  const transfer = page.request('TRANSFER', payment);
  await pass();
  await app.permissions.revoke(shop, app.wallet.address);
  reading.resolve();
  expect(await balance).toEqual({ error: 'An error occurred while fetching wallets' });
  // The transfer is prepared first and refused where `confirm` checks the access again, just
  // before its sheet would open.
  expect(await transfer).toEqual({ error: 'Active wallet changed' });
  expect(app.asked).toEqual([]);
});

// Each round opens a new page in the same tab, which leaves while its sheet is up. If this didn't
// count, a page could go on asking by reloading itself.
test('sheets that a page takes away itself count as refusals too', async () => {
  await app.trust();
  const { tab } = app.openPage();
  for (const count of [1, 2, 3]) {
    const page = app.openPage(shop, tab);
    const answer = page.request('TRANSFER', payment);
    await sheets(count);
    page.leave();
    await answer;
  }
  expect(await app.openPage(shop, tab).request('TRANSFER', payment)).toEqual(resting);
  expect(app.asked).toHaveLength(3);
});

test('a closing screen takes only its own prompts along', async () => {
  const second = { ...app.prompter };
  const takeSecondBack = app.bridge.prompts.install(second);
  // Takes back the first prompter after the second was installed. The second must stay in place
  // and show the sheet.
  app.takePrompterBack();
  const answer = app.openPage().request('GET_WALLET_DATA');
  await sheets(1);
  app.answer(false);
  expect(await answer).toEqual(rejected);
  takeSecondBack();
  expect(await app.openPage().request('GET_WALLET_DATA')).toEqual({ error: 'Wallet is not available' });
});

test('the page of a tab that nobody sees asks nothing', async () => {
  const page = app.openPage();
  app.hiddenTabs.add(page.tab.id);
  expect(await page.request('GET_WALLET_DATA')).toEqual({ error: 'Wallet is not available' });
});

test.each([
  ['another wallet opens', () => app.sessions.begin('zano_2', FakeLifecycleWallet.opened(CoinType.zano))],
  ['the app locks', () => app.sessions.lock()],
  ['another profile is loaded', () => void app.bridge.resetForProfile()],
])('when %s, its sheets go and a late yes does nothing', async (_, change) => {
  await app.trust();
  // Two tabs and two kinds of sheet, since a change of wallet or profile has to close them
  // everywhere.
  const answers = [
    app.openPage().request('TRANSFER', payment),
    app.openPage('https://other.example').request('REQUEST_ACCESS', { permissions: [{ type: 'balance' }] }),
  ];
  await sheets(2);
  change();
  app.answer(true);
  expect(await Promise.all(answers)).toEqual([
    { error: 'Active wallet changed' },
    { error: 'Active wallet changed' },
  ]);
  expect(app.orders()).toEqual([]);
  // Only the grant made by `trust` is stored; the late yes to the other site's access request
  // added none.
  expect(app.permissions.all.size).toBe(1);
});

test.each([
  [40, 'Timeout exceeded'],
  // Neither of these is a time that anybody could wait for.
  [2 ** 31, null],
  [0, null],
  [-5, null],
  ['40', null],
])('a page that waits %s ms reads: %s', async (timeout, error) => {
  await app.trust();
  const answer = app.openPage().request('TRANSFER', { ...payment, timeout });
  await sheets(1);
  if (error === null) {
    // Longer than the 40 ms of the first row. `setTimeout` holds only signed 32-bit delays, so a
    // timer given 2 ** 31 would fire at once and have closed the sheet by now.
    await new Promise((resolve) => setTimeout(resolve, 60));
    expect(app.asked[0]?.isClosed).toBe(false);
    app.answer(false);
  }
  expect(await answer).toEqual({ error: error ?? denied.error });
});

// The wallet type is read before the sheet opens, so nobody is asked to approve what can't be
// signed.
test('who only watches a wallet is not asked to spend', async () => {
  await app.trust();
  app.wallet.engineReplies.set('getWalletInfoRaw', { wi: { is_watch_only: true } });
  expect(await app.openPage().request('TRANSFER', payment)).toEqual({ error: 'No permissions' });
  expect(app.asked).toEqual([]);
});
