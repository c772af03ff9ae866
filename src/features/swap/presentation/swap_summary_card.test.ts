/*
 * Pins down how rates and fee shares are written, above all where rounding or trimming zeros could
 * mislead.
 */
import { expect, test } from 'vitest';
import { SwapSummaryCard } from './swap_summary_card';

// Traced for -0.00001234: four decimals would give zero, the first digit that counts is the fifth,
// so three digits from there make -0.0000123. 1e-14 has none within twelve decimals and reads 0.
test.each([
  [2, '2'],
  [1234.5, '1234.5'],
  [0.5, '0.5'],
  [10, '10'],
  [0, '0'],
  [0.00005, '0.0001'],
  [0.00001234, '0.0000123'],
  [-0.00001234, '-0.0000123'],
  [1e-12, '0.000000000001'],
  [1e-14, '0'],
])('the rate %s reads %s', (rate, text) => {
  expect(SwapSummaryCard.formatRate(rate)).toBe(text);
});

test.each([
  [0.004, '0.4%'],
  [0.01, '1%'],
  [0.015, '1.5%'],
  [0, '0%'],
])('the share %s reads %s', (share, text) => {
  expect(SwapSummaryCard.formatFeeShare(share)).toBe(text);
});
