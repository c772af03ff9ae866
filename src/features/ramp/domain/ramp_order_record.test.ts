/*
 * Checks an order's record through its life: written as JSON and read back, brought up to date
 * from a RampOrder, and asked whether coins are still to be sent. The tests build on one sample
 * order and vary it with copyWith, changed JSON or overrides.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleRampOrder } from '../testing/sample_ramp';
import { Decimal } from './decimal';
import { RampOrder } from './ramp_order';
import { RampOrderRecord } from './ramp_order_record';

const record = sampleRampOrder(CoinType.bitcoin, { state: null });
const stored = JSON.parse(JSON.stringify(record));

test('comes back from the disk as it was', () => {
  // toJSON leaves out nulls, so what remains is the nine fields known from the start and
  // updatedAt.
  expect(Object.keys(stored)).toHaveLength(10);
  expect(RampOrderRecord.fromJson(stored)).toEqual(record);
  const full = record.copyWith({
    state: 'requoteRequired',
    moonPayId: 'mp',
    cryptoAmount: '0.5',
    fiatAmount: '9',
    quoteExpiresAt: 5,
    returnedDepositAddress: 'a',
    returnedDepositTag: 't',
    returnedAmount: '0.5',
    returnedCurrency: 'btc',
    depositTxId: '?',
    depositMismatch: true,
    failureReason: 'why',
    dismissedState: 'awaitingDeposit',
  });
  expect(RampOrderRecord.fromJson(JSON.parse(JSON.stringify(full)))).toEqual(full);
});

// A missing environment reads as sandbox, and an unknown state as null, so neither makes a stored
// order unreadable.
test.each([
  [{ environment: undefined }, { environment: 'sandbox' }],
  [{ state: 'Completed' }, { state: null }],
  [{ dismissedState: 'gone' }, { dismissedState: null }],
])('with %j it reads %j', (change, read) => {
  expect(RampOrderRecord.fromJson({ ...stored, ...change })).toMatchObject(read);
});

// Unlike a missing environment, a wrong one throws; so does an optional field of the wrong type.
test.each([
  { flow: 'swap' },
  { environment: 'test' },
  { createdAt: '5' },
  { amount: 5 },
  { walletId: undefined },
  { depositTxId: 7 },
  { quoteExpiresAt: 1.5 },
])('with %j it is unreadable', (change) => {
  expect(() => RampOrderRecord.fromJson({ ...stored, ...change })).toThrow();
});

test('follows the order, and keeps what the order leaves out', () => {
  const known = record.copyWith({
    moonPayId: 'mp',
    fiatAmount: '9',
    failureReason: 'old',
    depositTxId: 'tx',
  });
  const order = new RampOrder({
    ...RampOrder.fromJson({ flow: 'sell', externalTransactionId: 'a', state: 'requoteRequired' }),
    cryptoAmount: Decimal.read('0.50'),
    quoteExpiresAt: new Date(7),
  });
  // The order has no id, fiatAmount or failureReason, so 'mp', '9' and 'old' stay; depositTxId
  // isn't the order's to change. The amount 0.50 is stored as '0.5'.
  expect(known.updatedFrom(order, 99)).toEqual(
    known.copyWith({ updatedAt: 99, state: 'requoteRequired', cryptoAmount: '0.5', quoteExpiresAt: 7 }),
  );
});

// The sample has to be a sale in awaitingDeposit by default, as the last three rows each change
// one condition to stop the sending.
test.each([
  [{ depositTxId: null }, { awaitsDeposit: true, hasDeposit: false, depositUncertain: false }],
  [{ depositTxId: '' }, { awaitsDeposit: true, hasDeposit: false, depositUncertain: false }],
  [{ depositTxId: '?' }, { awaitsDeposit: false, hasDeposit: true, depositUncertain: true }],
  [{ depositTxId: 'tx' }, { awaitsDeposit: false, hasDeposit: true, depositUncertain: false }],
  [{ depositMismatch: true }, { awaitsDeposit: false }],
  [{ flow: 'buy' as const }, { awaitsDeposit: false }],
  [{ state: 'processing' as const }, { awaitsDeposit: false }],
])('a sale with %j: %j', (change, expected) => {
  const sale = sampleRampOrder(CoinType.bitcoin, change);
  expect(Object.fromEntries(Object.keys(expected).map((name) => [name, Reflect.get(sale, name)]))).toEqual(
    expected,
  );
});
