/*
 * Checks moreExactAmount with 8 decimals: six told places leave a unit of 100, so 12_345_678
 * matches a told 12_345_600.
 */
import { expect, test } from 'vitest';
import { moreExactAmount } from './more_exact_amount';

test.each([
  [12_345_600n, 12_345_678n, 12_345_678n],
  [12_345_679n, 12_345_678n, 12_345_679n],
  [12_345_500n, 12_345_678n, 12_345_500n],
  [null, 12_345_678n, 12_345_678n],
  [12_345_600n, null, 12_345_600n],
])('told %s of %s: %s', (told, known, amount) => {
  expect(moreExactAmount(told, known, { decimals: 8 })).toBe(amount);
});
