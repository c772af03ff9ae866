/*
 * Covers equal arrays, a difference at either end, and a longer array whose extra byte is 0, which
 * the length check alone tells apart.
 */
import { expect, test } from 'vitest';
import { constantTimeEquals } from './constant_time_equals';

test.each([
  [[1, 2, 3], [1, 2, 3], true],
  [[1, 2, 3], [1, 2, 4], false],
  [[1, 2, 3], [0, 2, 3], false],
  [[1, 2], [1, 2, 0], false],
])('secrets %j and %j are equal: %j', (a, b, expected) => {
  expect(constantTimeEquals(new Uint8Array(a), new Uint8Array(b))).toBe(expected);
});
