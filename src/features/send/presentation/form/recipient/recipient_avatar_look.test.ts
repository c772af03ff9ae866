/*
 * Pins the initials and hues of given texts.
 */
import { expect, test } from 'vitest';
import { hueOf, initialsOf } from './recipient_avatar_look';

test.each([
  ['bob', 'BO'],
  ['Alice', 'AL'],
  ['alice.smith', 'AS'],
  ['Ana María', 'AM'],
  ['x', 'X'],
  ['山田', '?'],
])('the initials of "%s" are %s', (label, initials) => {
  expect(initialsOf(label)).toBe(initials);
});

// A single letter shows the sum bare: "x" has character code 120, and so hue 120.
test.each([
  ['bob', 157],
  ['Alice', 88],
  ['x', 120],
  // By then the sum has been far beyond 32 bits.
  ['c_0123456789abcdef', 188],
])('the hue of "%s" is %i', (seed, hue) => {
  expect(hueOf(seed)).toBe(hue);
});
