import { afterEach, expect, test, vi } from 'vitest';
import { ApprovedPayments } from './approved_payments';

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
