/*
 * Sends memos through the link form and back, and checks which texts are refused and where a long
 * memo is cut.
 */
import { expect, test } from 'vitest';
import { clampZcashMemo, decodeZip321Memo, encodeZip321Memo } from './zip321_memo';

test('a memo survives the way through a link', () => {
  const memo = '\uFEFF Grüße 🦓?>~';
  expect(encodeZip321Memo(memo)).toMatch(/^[A-Za-z0-9_-]+$/);
  expect(decodeZip321Memo(encodeZip321Memo(memo))).toBe(memo);
  expect(decodeZip321Memo('')).toBe('');
});

test.each([
  ['one character too many', 'YWJjZ'],
  ['padding', 'YQ=='],
  ['a blank', 'YW Jj'],
  ['the other alphabet', 'Pz8+'],
  ['broken UTF-8', 'w6k_ww'],
  ['513 bytes', encodeZip321Memo('a'.repeat(513))],
])('refuses %s', (_, text) => {
  expect(decodeZip321Memo(text)).toBeNull();
});

test('a long memo is cut between characters', () => {
  expect(clampZcashMemo('é'.repeat(256))).toBe('é'.repeat(256));
  // 509 bytes and the four of the animal make 513, so it goes whole. The "!" would fit, but
  // nothing after the cut is kept.
  expect(clampZcashMemo(`${'a'.repeat(509)}🦓!`)).toBe('a'.repeat(509));
});
