/*
 * Checks that spaces and hidden marks are tidied, joined emoji survive, and blank letters count as
 * empty.
 */
import { expect, test } from 'vitest';
import { plainText } from './plain_text';

test.each([
  [' Shop\n\tof\u202e Ann ', 'Shop of Ann'],
  ['Familie 👨‍👩‍👧 ❤️', 'Familie 👨‍👩‍👧 ❤️'],
  // Letters that are blank.
  ['\u3164\u2800 \u115f', ''],
])('%j reads %j', (text, plain) => {
  expect(plainText(text)).toBe(plain);
});
