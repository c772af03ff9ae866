/*
 * Checks the strict parser together with `atomicToDecimal`, so each accepted row also shows how
 * the text reads after the way back.
 */
import { expect, test } from 'vitest';
import { atomicToDecimal } from './atomic_to_decimal';
import { decimalToAtomic } from './decimal_to_atomic';

// 9007199254740993 is 2^53 + 1, which a double can't hold, so that row fails if the value passes
// through a `Number`.
test.each([
  { text: ' 1.5 ', decimals: 8, atomic: 150_000_000n, written: '1.5' },
  { text: '007.', decimals: 2, atomic: 700n, written: '7' },
  { text: '0.999', decimals: 2, atomic: 99n, written: '0.99' },
  { text: '12.9', decimals: 0, atomic: 12n, written: '12' },
  {
    text: '9007199254740993.000000000000000001',
    decimals: 18,
    atomic: 9_007_199_254_740_993_000_000_000_000_000_001n,
    written: '9007199254740993.000000000000000001',
  },
])('$text with $decimals decimals', ({ text, decimals, atomic, written }) => {
  expect(decimalToAtomic(text, decimals)).toBe(atomic);
  expect(atomicToDecimal(atomic, decimals)).toBe(written);
});

// `AmountFormatter.parse` takes ".5", "-1" and "+1"; this parser doesn't.
test.each(['', '.5', '-1', '+1', '1e3', '1,5', '0x10', '1.2.3', '٣'])('%j is no amount', (text) => {
  expect(decimalToAtomic(text, 8)).toBeNull();
});
