/*
 * Pins down how atomic amounts become text and how a page's text becomes atomic amounts again, the
 * latter both strictly and with `truncate`.
 */
import { expect, test } from 'vitest';
import { formatAtomicAmount, parseDecimalAmount } from './companion_amounts';

test.each([
  [1_500_000_000_000n, 12, '1.5'],
  [10_000_000_000, 12, '0.01'],
  [' 42 ', 2, '0.42'],
  [-1500, 3, '-1.5'],
  [7, 0, '7'],
  ['a lot', 2, '0'],
])('%s with %s decimals is "%s"', (value, decimals, text) => {
  expect(formatAtomicAmount(value, decimals)).toBe(text);
});

// "0.5" with 0 decimals has a digit too many: null when strict, 0n when cut. JavaScript writes the
// number 1e-9 with an exponent, so it is refused as the text "1e3" is.
test.each([
  ['1.', 12, 1_000_000_000_000n, 1_000_000_000_000n],
  ['12.3400', 2, null, 1234n],
  ['0.5', 0, null, 0n],
  [0.1, 12, 100_000_000_000n, 100_000_000_000n],
  [2n ** 63n, 0, 2n ** 63n, 2n ** 63n],
  [1e-9, 12, null, null],
  ['-1', 12, null, null],
  ['+1', 12, null, null],
  ['.5', 12, null, null],
  ['1e3', 12, null, null],
  ['9'.repeat(1_000_000), 0, null, null],
  [{}, 12, null, null],
])('%s with %s decimals is %s, or %s when it may lose digits', (value, decimals, exact, truncated) => {
  expect(parseDecimalAmount(value, decimals)).toBe(exact);
  expect(parseDecimalAmount(value, decimals, { truncate: true })).toBe(truncated);
});
