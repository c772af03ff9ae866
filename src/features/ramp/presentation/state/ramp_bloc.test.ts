import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkFailure } from '#/core/error/failures';
import { NativeFeeShortfallException, NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import { fail, ok } from '#/core/error/result';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { loadAddressRules } from '#/features/swap/testing/new_swap';
import { RampAssets } from '../../domain/ramp_assets';
import { RampOrderNotStoredFailure, RampUnavailableFailure } from '../../domain/ramp_failures';
import type { RampFlow } from '../../domain/ramp_flow';
import type { RampOrder } from '../../domain/ramp_order';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import { RampReturn } from '../../domain/ramp_return';
import type { RampSession } from '../../domain/ramp_session';
import { newRamp } from '../../testing/new_ramp';
import { rampOrderAnswer } from '../../testing/ramp_order_answer';
import { sampleRampConfig, sampleRampOrder } from '../../testing/sample_ramp';
import type { RampBloc } from './ramp_bloc';
import {
  RampAmountChanged,
  RampAssetSelected,
  RampBannerDismissed,
  RampContinuePressed,
  RampDepositConfirmed,
  RampFlowChanged,
  RampMaxRequested,
  RampOrdersRefreshed,
  RampRetried,
  RampStarted,
  RampWidgetClosed,
} from './ramp_event';

const { ethereum } = CoinType;
const hour = 3_600_000;

let app: ReturnType<typeof newRamp>;
beforeAll(loadAddressRules);
beforeEach(() => {
  // Comes before `newRamp`, so that timers and dates used while the app is built are already the
  // fake ones.
  vi.useFakeTimers();
  app = newRamp(ethereum);
});
// `void` keeps the hook from returning the `vi` object that `useRealTimers` gives back.
afterEach(() => void vi.useRealTimers());

const idsOf = (records: readonly RampOrderRecord[]) => records.map((record) => record.externalTransactionId);

/**
 * Types the amount, presses continue and takes the session from the state. Without a session it
 * throws with the failure of the notice, so that a test stops here with the cause and not later at
 * a null.
 */
async function proceed(flow: RampFlow, text: string): Promise<{ ramp: RampBloc; session: RampSession }> {
  const ramp = await app.begin(flow);
  await app.send(ramp, new RampAmountChanged({ text }), new RampContinuePressed());
  const { session } = ramp.state;
  if (!session) {
    throw new Error(`No page was opened: ${ramp.state.notice?.failure?.message}`);
  }
  return { ramp, session };
}

/**
 * The address goes through `RampReturn.fromUri`, so the reading of it is tested as well. `said` is
 * spread last and can therefore replace `mp-1`.
 */
function cameBack(session: RampSession, said: Record<string, string>): RampWidgetClosed {
  const address = new URL(`${session.returnUrl}?${new URLSearchParams({ transactionId: 'mp-1', ...said })}`);
  return new RampWidgetClosed({ session, result: RampReturn.fromUri(address) });
}

test('a purchase is stored before MoonPay’s page opens, and followed when it comes back', async () => {
  const { ramp, session } = await proceed('buy', '050');
  // `050` was typed: the leading zero is gone in the session and in the stored record alike.
  expect(session).toMatchObject({ amount: '50', fiat: 'usd', walletAddress: sampleAddresses.ethereum });
  const { externalTransactionId: id } = session;
  expect(app.onDisk().byId(id)).toMatchObject({
    flow: 'buy',
    code: 'eth',
    amount: '50',
    walletId: 'wallet',
    state: null,
  });
  // The record is stored, but its `state` is null and MoonPay has not named it yet, so the list on
  // the screen stays empty.
  expect([ramp.state.opening, ramp.state.orders]).toEqual([false, []]);

  const record = app.store.byId(id);
  // Replaced only after the page was opened, since the answer is built from the record which that
  // step stored. `record &&` passes a null on when there is none.
  app.moonPay.order = async () => ok(record && rampOrderAnswer(record, null, { state: 'processing' }));
  await app.send(ramp, cameBack(session, {}));
  expect(ramp.state).toMatchObject({
    session: null,
    amountText: '',
    notice: { kind: 'buyPlaced', value: 'ETH' },
    orders: [{ externalTransactionId: id, moonPayId: 'mp-1', state: 'processing' }],
  });
});

test('a sale goes from MoonPay’s page to its deposit, which MoonPay has to name as its page did', async () => {
  const { ramp, session } = await proceed('sell', '0.5');
  const record = app.store.byId(session.externalTransactionId);
  // This is the second source for the deposit address. The sale gets to `ready` because this
  // answer and the page's `said` name the same one.
  app.moonPay.order = async () => ok(record && rampOrderAnswer(record, sampleAddresses.ethereum));
  const said = {
    depositWalletAddress: sampleAddresses.ethereum,
    baseCurrencyAmount: '0.5',
    baseCurrencyCode: 'eth',
  };
  await app.send(ramp, cameBack(session, said));
  expect(ramp.state).toMatchObject({
    depositStage: 'ready',
    draft: { deposit: { isAddressCompared: true } },
  });
  await app.send(ramp, new RampDepositConfirmed());
  expect(app.store.byId(session.externalTransactionId)).toMatchObject({
    returnedDepositAddress: sampleAddresses.ethereum,
    depositTxId: expect.stringMatching(/^tx-/),
  });
  expect(ramp.state.orders, 'shown although MoonPay has told nothing since').toHaveLength(1);
});

test('when the page said another address than the proxy, nothing is built', async () => {
  const { ramp, session } = await proceed('sell', '0.5');
  const record = app.store.byId(session.externalTransactionId);
  app.moonPay.order = async () => ok(record && rampOrderAnswer(record, sampleAddresses.ethereum));
  // Opening a sale may have called the wallet already, so only the calls made after this count are
  // looked at.
  const before = app.wallet.calls.length;
  // As long as an Ethereum address should be, but different from the one in MoonPay's answer, so
  // the difference alone has to stop the deposit.
  await app.send(ramp, cameBack(session, { depositWalletAddress: `0x${'1'.repeat(40)}` }));
  expect(ramp.state).toMatchObject({ depositStage: 'none', notice: { failure: { mismatch: 'address' } } });
  expect(app.wallet.calls.slice(before)).toEqual([]);
});

test('who leaves MoonPay’s page finds the order as soon as MoonPay knows it', async () => {
  const { ramp, session } = await proceed('buy', '50');
  const record = app.store.byId(session.externalTransactionId);
  // Leaving by hand is no failure: the session goes without a notice, and the order isn't listed
  // because nothing is known of it yet.
  await app.send(ramp, new RampWidgetClosed({ session, result: null }));
  expect(ramp.state).toMatchObject({ session: null, notice: null, orders: [] });
  app.moonPay.order = async () => ok(record && rampOrderAnswer(record, null, { state: 'awaitingPayment' }));
  // One interval of the periodic refresh. No event is sent here, so the timer alone has to bring
  // the order.
  await app.pass(15_000);
  expect(ramp.state.orders).toMatchObject([{ state: 'awaitingPayment', moonPayId: 'mp-1' }]);
});

test('an order that can’t be stored isn’t opened, and leaves nothing behind', async () => {
  const ramp = await app.begin('buy');
  // `ENOSPC` is the system's code for a full disk. It lasts until `fail` gives null again.
  app.preferences.fail = () => new Error('ENOSPC');
  await app.send(ramp, new RampAmountChanged({ text: '50' }), new RampContinuePressed());
  expect(ramp.state).toMatchObject({ opening: false, session: null, notice: { kind: 'failure' } });
  expect(ramp.state.notice?.failure).toStrictEqual(new RampOrderNotStoredFailure());
  expect(app.store.read('wallet')).toEqual([]);
  app.preferences.fail = () => null;
  // The amount isn't typed again: `50` has to survive the failure for this press to open a page.
  await app.send(ramp, new RampContinuePressed());
  expect(ramp.state.session).not.toBeNull();
});

test('what can’t be written later doesn’t stop a sale from being seen', async () => {
  const { ramp, session } = await proceed('buy', '50');
  // Set after the page was opened, so the first write of the record went well and only the later
  // ones fail. The state must show the order all the same.
  app.preferences.fail = () => new Error('ENOSPC');
  await app.send(ramp, cameBack(session, {}));
  expect(ramp.state).toMatchObject({ notice: { kind: 'buyPlaced' }, orders: [{ moonPayId: 'mp-1' }] });
});

test('a sale whose fee the wallet couldn’t pay isn’t begun, and the coins of the try are free again', async () => {
  const ramp = await app.begin('sell', 'ethereum:0xdac17f958d2ee523a2206206994597c13d831ec7');
  const { selected } = ramp.state;
  if (!selected) {
    throw new Error('USDT is not sold');
  }
  // 10 USDT, as the token has six decimals. That covers the 5 to be sold, so only the fee can
  // stand in the way.
  app.wallet.setBalance(10_000_000n, selected);
  app.wallet.failNext('buildRatePricedTransfer', new NativeFeeShortfallException('no gas', selected));
  // `RampRetried` loads again, because the balance was set after the form had begun. The failure
  // set above is used up by the first press, which is why the second one below succeeds.
  await app.send(ramp, new RampRetried(), new RampAmountChanged({ text: '5' }), new RampContinuePressed());
  expect(ramp.state.notice?.failure).toStrictEqual(new NativeFeeShortfallFailure('no gas', selected));
  expect([ramp.state.opening, app.store.read('wallet')]).toEqual([false, []]);
  await app.send(ramp, new RampContinuePressed());
  expect(ramp.state.session).toMatchObject({ currencyCode: 'usdt', amount: '5' });
  // The log holds the calls of both tries, so this asks for at least one `discard` among them.
  expect(app.wallet.calls.map(([name]) => name)).toContain('discard');
});

test('the maximum leaves the fee in the wallet, and is what MoonPay takes', async () => {
  app.wallet.setBalance(1_234_567_890_000_000_000n);
  const ramp = await app.begin('buy');
  await app.send(ramp, new RampMaxRequested());
  // A purchase is typed in money, for which the wallet has no maximum, so the request leaves the
  // text empty.
  expect(ramp.state.amountText).toBe('');
  await app.send(ramp, new RampFlowChanged({ flow: 'sell' }), new RampMaxRequested());
  // The pattern allows six decimals at most. The balance is 1.23456789 and would be 1.234567 when
  // cut to six, so staying below that shows that a fee was taken off.
  expect(ramp.state).toMatchObject({ amountText: expect.stringMatching(/^1\.2\d{1,5}$/), amountIssue: null });
  expect(Number(ramp.state.amountText)).toBeLessThan(1.234567);

  const [, usdt] = RampAssets.assetsFor(ethereum);
  if (usdt) {
    // 6000.123456 USDT, more than MoonPay's limit, so the limit decides and not the balance.
    app.wallet.setBalance(6_000_123_456n, usdt);
    // The order matters: the new balance is loaded first, and the asset is picked before the
    // maximum because picking another one empties the amount of a sale.
    await app.send(
      ramp,
      new RampRetried(),
      new RampAssetSelected({ assetId: usdt.id }),
      new RampMaxRequested(),
    );
  }
  expect(ramp.state.amountText, 'the most that MoonPay takes').toBe('5000');
});

test('a maximum that comes too late changes nothing', async () => {
  const ramp = await app.begin('sell');
  // Holds the fee rates back, so that `3` is typed while the maximum is still being worked out.
  // When they are released, the late result must not replace the newer text.
  const fees = app.wallet.holdNext('estimateFeeRates');
  await app.send(ramp, new RampMaxRequested(), new RampAmountChanged({ text: '3' }));
  fees.resolve();
  await app.pass();
  expect(ramp.state.amountText).toBe('3');
});

test('without MoonPay the form says why, and "Try again" brings it', async () => {
  const { config } = app.moonPay;
  app.moonPay.config = async () => fail(new RampUnavailableFailure('off'));
  const ramp = await app.begin('buy');
  // A `RampUnavailableFailure` gives a lasting reason, `notConfigured`. The network failure below
  // also ends in `failure`, but leaves `unavailable` null, as the service itself may be there.
  expect(ramp.state).toMatchObject({ load: 'failure', unavailable: 'notConfigured' });
  app.moonPay.config = async () => fail(new NetworkFailure('offline'));
  await app.send(ramp, new RampRetried());
  expect(ramp.state).toMatchObject({ load: 'failure', unavailable: null });
  app.moonPay.config = config;
  await app.send(ramp, new RampRetried());
  expect(ramp.state).toMatchObject({ load: 'ready', loadFailure: null, config: sampleRampConfig() });
});

/**
 * The age counts back from the app's clock at the time of the call, so a larger `ageMs` is an
 * older order. `changes` come last and win.
 */
const order = (id: string, ageMs: number, changes: Partial<RampOrderRecord> = {}) =>
  sampleRampOrder(ethereum, { externalTransactionId: id, createdAt: app.clock.now() - ageMs, ...changes });

test('MoonPay is asked for the newest open orders, and for what was paid until it ends', async () => {
  const state = null;
  // Without a state, an order is asked for while it is younger than an hour: `young` is one
  // millisecond short of it, `old` has reached it. A MoonPay id or a deposit keeps `named` and
  // `paid` in the round after 40 and 50 days. `over` has ended, `test` belongs to the sandbox and
  // `other` to another wallet.
  await app.store.upsert(
    order('known', 9 * hour),
    order('over', 1, { state: 'completed' }),
    order('young', hour - 1, { state }),
    order('old', hour, { state }),
    order('named', 40 * 24 * hour, { state, moonPayId: 'mp' }),
    order('paid', 50 * 24 * hour, { state, depositTxId: '?' }),
    order('test', 1, { environment: 'sandbox' }),
    order('other', 1, { walletId: 'other' }),
  );
  const ramp = await app.begin('buy');
  expect(app.moonPay.asked).toEqual(['known', 'young', 'named', 'paid']);
  // Newest first. `over` is shown although it is no longer asked for; `young` is asked for but not
  // shown, having neither a state, a MoonPay id nor a deposit.
  expect(idsOf(ramp.state.orders)).toEqual(['over', 'known', 'named', 'paid']);

  app.moonPay.asked.length = 0;
  await app.store.upsert(...[1, 2, 3, 4, 5, 6, 7].map((age) => order(`${age}`, age)));
  await app.send(ramp, new RampOrdersRefreshed());
  // Eleven orders are open by now, and one refresh asks for five of them.
  expect(app.moonPay.asked).toEqual(['1', '2', '3', '4', '5']);
  // The first id of each further round shows that the turn moves on: to `6`, which the last round
  // didn't reach, and in time to the much older `young`.
  for (const next of ['6', '4', 'young']) {
    app.moonPay.asked.length = 0;
    await app.send(ramp, new RampOrdersRefreshed());
    await app.pass();
    expect(app.moonPay.asked[0], 'nobody is left out for good').toBe(next);
  }
});

test('an order outlives that the clock is set right while MoonPay’s page is open', async () => {
  const { ramp, session } = await proceed('buy', '50');
  // To the wall clock the order is now two days old, with neither a state nor a MoonPay id.
  // Writing another record at this new time must not cost it its place in the store.
  app.clock.setWall(app.clock.now() + 48 * hour);
  await app.store.upsert(order('other', 1));
  await app.send(ramp, cameBack(session, {}));
  expect(app.onDisk().byId(session.externalTransactionId)?.moonPayId).toBe('mp-1');
});

test('two refreshes at once are one, and the next comes after 15 seconds', async () => {
  await app.store.upsert(order('a', 1));
  const ramp = await app.begin('buy');
  // `begin` has already asked once, so the list is emptied to count from here.
  app.moonPay.asked.length = 0;
  let tell = (_: RampOrder | null) => {};
  // Each question replaces `tell`, so a call of it answers the latest one, and a refresh stays
  // under way until then.
  app.moonPay.order = () => new Promise((resolve) => (tell = (told) => resolve(ok(told))));
  await app.send(ramp, new RampOrdersRefreshed(), new RampOrdersRefreshed());
  expect(app.moonPay.asked).toHaveLength(1);
  tell(null);
  await app.pass(15_000);
  expect(app.moonPay.asked).toHaveLength(2);
  ramp.close();
  tell(null);
  // Four intervals. After `close` neither the timer nor the late answer may lead to another
  // question.
  await app.pass(60_000);
  expect(app.moonPay.asked).toHaveLength(2);
});

test('an answer that comes after a change of profile gets into neither', async () => {
  await app.store.upsert(order('a', 1));
  // Opened but not begun, so that the answer which can be held back is in place before
  // `RampStarted` asks for the first time.
  const ramp = app.open();
  let tell = () => {};
  app.moonPay.order = (id) =>
    new Promise((resolve) => {
      tell = () => resolve(ok(rampOrderAnswer(order(id, 1), null, { state: 'completed' })));
    });
  await app.send(ramp, new RampStarted({ flow: 'buy', assetId: null }));
  // The lock and the new profile id come while the question is still open, and only then is it
  // answered.
  app.sessions.lock();
  app.profile.id = '0123456789ab';
  tell();
  await app.pass();
  // The first profile's record keeps the state it was stored with, and the second profile's store
  // gets no record at all.
  expect([app.store.byId('a')?.state, app.storeOf(app.profile.id).byId('a')]).toEqual([
    'awaitingDeposit',
    null,
  ]);
});

test('a banner that is put away takes those of the same kind along', async () => {
  await app.store.upsert(
    order('a', 1),
    order('b', 2),
    order('paid', 3, { depositTxId: 'tx' }),
    order('priced', 4, { state: 'requoteRequired' }),
  );
  const ramp = await app.begin('sell');
  expect(ramp.state.bannerOrder?.externalTransactionId).toBe('a');
  // `b` waits for its deposit in the same state as `a` and is put away with it. The banner
  // therefore goes on to `priced`, although `b` is newer.
  await app.send(ramp, new RampBannerDismissed({ orderId: 'a' }));
  expect(ramp.state.bannerOrder?.externalTransactionId).toBe('priced');
  await app.send(ramp, new RampBannerDismissed({ orderId: 'priced' }));
  expect(ramp.state.bannerOrder).toBeNull();
  // In the same state as `a`, but its coins were sent, so it isn't one of that kind and stays
  // unmarked.
  expect(app.store.byId('paid')?.dismissedState).toBeNull();
});

test('what was typed belongs to one way and, in coins, to one asset', async () => {
  const ramp = await app.begin('buy');
  const [, usdt] = RampAssets.assetsFor(ethereum);
  const assetId = usdt?.id ?? '';
  // 50 is money here and means the same for either asset, so it stays. Picking the flow that is
  // already on keeps it too.
  await app.send(ramp, new RampAmountChanged({ text: '50' }), new RampAssetSelected({ assetId }));
  expect(ramp.state).toMatchObject({ amountText: '50', code: 'usdt' });
  await app.send(ramp, new RampFlowChanged({ flow: 'buy' }));
  expect(ramp.state.amountText).toBe('50');
  // In a sale the number counts coins. 1 USDT is not 1 ETH, so the change of asset empties it.
  await app.send(ramp, new RampFlowChanged({ flow: 'sell' }), new RampAmountChanged({ text: '1' }));
  await app.send(ramp, new RampAssetSelected({ assetId: 'ethereum:native' }));
  expect(ramp.state).toMatchObject({ amountText: '', code: 'eth' });
});

test('coins that arrive while the form is open can be sold at once', async () => {
  app.wallet.setBalance(0n);
  const ramp = await app.begin('sell');
  expect(ramp.state.balanceAtomic).toBe(0n);
  // The first status counts because the bloc was not synced before. At the second it already is,
  // so only the news makes it read the balance again.
  for (const [balance, status] of [
    [7n, SyncedSyncStatus.instance],
    [8n, SyncedSyncStatus.withNews],
  ] as const) {
    app.wallet.setBalance(balance);
    app.wallet.emit(status);
    await app.pass();
    expect(ramp.state.balanceAtomic).toBe(balance);
  }
});
