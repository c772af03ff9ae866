/*
 * Checks what RampOrder.fromJson insists on and what it lets go: flow, externalTransactionId and
 * state must be readable or it throws, while other unreadable fields become null.
 */
import { expect, test } from 'vitest';
import { RampOrder } from './ramp_order';

const json = { flow: 'sell', externalTransactionId: 'a', state: 'awaitingDeposit' };

test('reads what the proxy tells, and takes nothing else for it', () => {
  const order = RampOrder.fromJson({
    ...json,
    id: ' mp-1 ',
    status: 5,
    cryptoCode: 'USDT_TRX',
    cryptoAmount: 0.1,
    fiatCode: 'USD',
    fiatAmount: 'ten',
    quoteExpiresAt: '2027-01-01T10:00:00+02:00',
    updatedAt: 'May 5',
    deposit: { address: ' T1 ', tag: 'NULL' },
    failureReason: 'x'.repeat(100_000),
  });
  const { cryptoAmount, cryptoCode, deposit, fiatAmount, fiatCode, id, quoteExpiresAt, status, updatedAt } =
    order;
  expect({ cryptoCode, deposit, fiatAmount, fiatCode, id, status, updatedAt }).toEqual({
    cryptoCode: 'usdt_trx',
    deposit: { address: 'T1', tag: null },
    fiatAmount: null,
    fiatCode: 'usd',
    id: 'mp-1',
    status: null,
    updatedAt: null,
  });
  // Ten o'clock at +02:00 is 08:00 in UTC; 'May 5' above became null because it doesn't begin like
  // an ISO date and time.
  expect([`${cryptoAmount}`, quoteExpiresAt?.toISOString()]).toEqual(['0.1', '2027-01-01T08:00:00.000Z']);
  expect(order.failureReason?.length, 'a stranger fills neither disk nor screen').toBeLessThan(1_000);
});

// The first row has a bad state too: the flow is checked first, so its message wins.
test.each([
  [{ ...json, flow: 'swap', state: 'x' }, 'Ramp order has no flow'],
  [{ ...json, externalTransactionId: ' ' }, 'Ramp order has no externalTransactionId'],
  [{ ...json, state: 'Completed' }, 'Ramp order has an unknown state: Completed'],
])('refuses %j', (order, message) => {
  expect(() => RampOrder.fromJson(order)).toThrow(message);
});

// A deposit needs an address; a tag alone counts for nothing.
test.each([{ address: ' ' }, { tag: '1' }, [], 'T1', null])('%j names no deposit', (deposit) => {
  expect(RampOrder.fromJson({ ...json, deposit }).deposit).toBeNull();
});
