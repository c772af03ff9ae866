/*
 * Covers exact zero, a fraction of a cent and a grouped amount.
 */
import { expect, test } from 'vitest';
import { sendApproxUsd } from './send_approx_usd';

test.each([
  [0, '≈ $0.00'],
  [0.004, '< $0.01'],
  [1234.5, '≈ $1,234.50'],
])('%d dollars read "%s"', (dollars, text) => {
  expect(sendApproxUsd(dollars)).toBe(text);
});
