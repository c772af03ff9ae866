/*
 * Checks rounding, trimming and numbers too large for `toFixed`.
 */
import { expect, test } from 'vitest';
import { trimmedDecimal } from './trimmed_decimal';

// 30 with 0 decimals keeps its zero, because only text with a point is trimmed.
test.each([
  [8, 1.5, '1.5'],
  [8, 200, '200'],
  [0, 30, '30'],
  [8, 0.123456789, '0.12345679'],
  [8, 0.000000001, '0'],
  [12, 1e-7, '0.0000001'],
  [2, 1e22, '10000000000000000000000'],
])('with %i decimals %d is %s', (decimals, value, text) => {
  expect(trimmedDecimal(decimals, value)).toBe(text);
});
