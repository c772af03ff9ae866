/*
 * Checks the dollar text and which values are too small to show.
 */
import { expect, test } from 'vitest';
import { FiatFormatter } from './fiat_formatter';

// -0.004 reads as "-$0.00" but doesn't count, as `roundsToZero` wants a value above zero.
test.each([
  [1234.5, '$1,234.50', false],
  [-1234.5, '-$1,234.50', false],
  [0, '$0.00', false],
  [0.006, '$0.01', false],
  [0.004, '$0.00', true],
  [-0.004, '-$0.00', false],
])('%d dollars', (value, text, roundsToZero) => {
  expect(FiatFormatter.usd(value)).toBe(text);
  expect(FiatFormatter.roundsToZero(value)).toBe(roundsToZero);
});
