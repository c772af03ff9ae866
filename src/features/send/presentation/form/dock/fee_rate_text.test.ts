/*
 * Pins the rounding of fee rates by size, 12.4 to 12 but 2.26 to 2.3, and the unit that goes with
 * the coin.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { feeRateText } from './fee_rate_text';

test.each([
  [12.4, '12 sat/vB'],
  [3, '3 sat/vB'],
  [2.26, '2.3 sat/vB'],
  [0.5, '0.5 sat/vB'],
  [0.05, '0.05 sat/vB'],
])('a rate of %d reads "%s"', (rate, text) => {
  expect(feeRateText(CoinType.bitcoin, rate)).toBe(text);
});

test('Ethereum counts in gwei', () => {
  expect(feeRateText(CoinType.ethereum, 25)).toBe('25 gwei');
});
