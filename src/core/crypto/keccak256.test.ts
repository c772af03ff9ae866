/*
 * Hashes texts as UTF-8 bytes and compares each digest, in lower-case hex, with one known to be
 * right.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { keccak256 } from './keccak256';

test.each([
  ['', 'c5d2460186f7233c927e7db2dcc703c0e500b653ca82273b7bfad8045d85a470'],
  ['abc', '4e03657aea45a94fc7d47ba826c8d667c0d1e6e33a64a036ec44f58fa12d6c45'],
])('the hash of "%s"', (text, hash) => {
  expect(hex.encode(keccak256(new TextEncoder().encode(text)))).toBe(hash);
});
