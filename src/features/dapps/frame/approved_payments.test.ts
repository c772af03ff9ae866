import { afterEach, expect, test, vi } from 'vitest';
import { ApprovedPayments, paymentOrder } from './approved_payments';

afterEach(() => {
  vi.useRealTimers();
});

test('who pays the same each month is told nothing', () => {
  vi.useFakeTimers();
  const approved = new ApprovedPayments();
  approved.add('wallet payee 100');
  vi.advanceTimersByTime(3_600_000);
  expect(approved.has('wallet payee 101')).toBe(true);
  vi.advanceTimersByTime(30 * 86_400_000);
  expect(approved.has('wallet payee 100')).toBe(false);
});

test.each([
  ['https://shop.example', 'payee', true],
  ['https://pay.shop.example', 'another', true],
  ['https://bank.example', 'payee', true],
  ['https://bank.example', 'another', false],
])('after a payment at a shop, the same amount at %s for %s is the same: %s', (origin, payee, isSame) => {
  const approved = new ApprovedPayments();
  const order = { asset: 'ETH', amount: 100n, payee: 'payee' };
  approved.addAll([paymentOrder({ address: 'wallet', origin: 'https://www.shop.example' }, order)]);
  const next = paymentOrder({ address: 'wallet', origin }, { ...order, amount: 105n, payee });
  expect(approved.hasLike([next])).toBe(isSame);
});
