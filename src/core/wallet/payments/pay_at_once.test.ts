import { expect, test, vi } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { OutdatedTransactionException } from '../../error/transaction_errors';
import { payAtOnce } from './pay_at_once';

test.each([
  { sleepMs: 60_000, until: undefined, leaves: true },
  { sleepMs: 86_400_000, until: undefined, leaves: false },
  { sleepMs: 60_000, until: 30_000, leaves: false },
])('a payment whose device sleeps for $sleepMs ms while it is built leaves: $leaves', async (row) => {
  const { leaves, sleepMs, until } = row;
  const clock = new FakeClock(0);
  const payment = { commit: vi.fn(async () => 'id'), discard: vi.fn(async () => {}) };
  const paying = payAtOnce({ until }, clock, async () => {
    clock.advance(sleepMs);
    return payment;
  });
  await (leaves
    ? expect(paying).resolves.toBe('id')
    : expect(paying).rejects.toBeInstanceOf(OutdatedTransactionException));
  expect([payment.commit, payment.discard].map(({ mock }) => mock.calls.length)).toEqual(
    leaves ? [1, 0] : [0, 1],
  );
});
