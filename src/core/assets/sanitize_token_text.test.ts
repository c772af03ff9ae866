/*
 * Checks that length is counted in code points: seventeen dogs, 34 UTF-16 units, become fifteen
 * and an ellipsis.
 */
import { expect, test } from 'vitest';
import { sanitizeTokenText } from './sanitize_token_text';

test.each([
  [null, ''],
  [' Tether\nUSD\x7f ', 'TetherUSD'],
  ['1234567890123456', '1234567890123456'],
  ['12345678901234567', '123456789012345…'],
  ['🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶', '🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶🐶…'],
])('%j is shown as %j', (text, shown) => {
  expect(sanitizeTokenText(text)).toBe(shown);
});
