/*
 * Runs the order store over in-memory preferences and a clock that moves only when a test advances
 * it. Orders are written with `upsert` and read back by wallet or id, so the tests see which
 * records survive a write: by id, by the limit of fifty, by age, and after unreadable text was
 * found under the key. Each test gets fresh preferences, clock and store.
 */
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import type { RampOrderRecord } from '../domain/ramp_order_record';
import { sampleRampOrder } from '../testing/sample_ramp';
import { RampOrderStore } from './ramp_order_store';

const key = 'ramp_orders_v1';
const hour = 3_600_000;

let preferences: FakePreferences;
let clock: FakeClock;
let store: RampOrderStore;
beforeEach(() => {
  preferences = new FakePreferences();
  clock = new FakeClock();
  store = new RampOrderStore({ preferences, clock });
});

/**
 * `createdAt` is the clock's time at the moment of the call, so an order built after
 * `clock.advance` is younger than those built before. `changes` come last and win.
 */
const order = (id: string, changes: Partial<RampOrderRecord> = {}) =>
  sampleRampOrder(CoinType.bitcoin, { externalTransactionId: id, createdAt: clock.now(), ...changes });
const idsOf = (records: readonly RampOrderRecord[]) => records.map((record) => record.externalTransactionId);

test('finds orders by wallet, newest first, and keeps one of each', async () => {
  await store.upsert(order('old', { createdAt: 1 }), order('new', { createdAt: 3 }));
  await store.upsert(order('other', { createdAt: 2, walletId: 'other' }));
  await store.upsert(order('old', { createdAt: 1, moonPayId: 'mp' }));
  expect([idsOf(store.read('wallet')), idsOf(store.read('other'))]).toEqual([['new', 'old'], ['other']]);
  expect([store.byId('old')?.moonPayId, store.byId('none')]).toEqual(['mp', null]);
  await store.remove('old');
  // A second store over the same preferences sees the removal too, so it was written and not just
  // dropped in memory.
  expect(idsOf(new RampOrderStore({ preferences, clock }).read('wallet'))).toEqual(['new']);
});

// The limit is 50 and open orders take their places first: 45 open leave 5 for finished ones,
// while 60 open all stay and leave none.
test.each([
  [0, 51, 0, 50],
  [60, 5, 60, 0],
  [45, 10, 45, 5],
])('of %i open and %i finished orders, %i and %i stay', async (open, finished, openLeft, finishedLeft) => {
  // The index serves as `createdAt`, so a higher number is newer. Of 51 finished orders "completed
  // 50" down to "completed 1" stay, and "completed 0" goes.
  const numbered = (count: number, state: RampOrderRecord['state']) =>
    Array.from({ length: count }, (_, age) => order(`${state} ${age}`, { state, createdAt: age }));
  await store.upsert(...numbered(open, 'processing'), ...numbered(finished, 'completed'));
  const left = store.read('wallet');
  expect(left.filter(({ isLive }) => isLive)).toHaveLength(openLeft);
  expect(idsOf(left.filter(({ isLive }) => !isLive))).toEqual(
    Array.from({ length: finishedLeft }, (_, index) => `completed ${finished - 1 - index}`),
  );
});

test('an order that nobody knows goes after a day, one that was paid never does', async () => {
  const state = null;
  await store.upsert(
    order('abandoned', { state }),
    order('named', { state, moonPayId: 'mp' }),
    order('paid', { state, depositTxId: 'tx' }),
    order('in doubt', { state, depositTxId: '?' }),
    order('unpaid', { state, depositTxId: '' }),
  );
  // At 23 hours all five are still there, and "next" makes six.
  clock.advance(23 * hour);
  await store.upsert(order('next'));
  expect(store.read('wallet')).toHaveLength(6);
  // Exactly 24 hours is already too old. Old orders go only during a write, so "last" has to be
  // stored before the read; "next" is then one hour old and stays.
  clock.advance(hour);
  await store.upsert(order('last'));
  expect(idsOf(store.read('wallet')).sort()).toEqual(['in doubt', 'last', 'named', 'next', 'paid']);
});

test.each([
  ['no JSON', '[{"externalTransactionId":"a","depositTxId":"tx'],
  ['no list', '{}'],
  ['a bad record', JSON.stringify([{ externalTransactionId: 'a', depositTxId: 'tx' }])],
])('a list with %s is set aside before it is written anew', async (_, text) => {
  await preferences.setString(key, text);
  expect(store.read('wallet')).toEqual([]);
  await store.upsert(order('b'));
  // The second write finds a good list, so the damaged text is set aside just once.
  await store.upsert(order('c'));
  expect(preferences.getStringList('ramp_orders_v1_damaged')).toEqual([text]);
  expect(idsOf(store.read('wallet')).sort()).toEqual(['b', 'c']);
});
