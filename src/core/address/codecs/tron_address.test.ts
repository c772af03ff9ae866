/*
 * Checks that a TRON address needs its checksum, its first byte and no blanks around it.
 */
import { createBase58check } from '@scure/base';
import { expect, test } from 'vitest';
import { sha256 } from '../../crypto/sha256';
import { isValidTronAddress } from './tron_address';
import { unusedTronAddress } from './unused_tron_address';

const usdt = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

// The text of another chain has 21 bytes and a right checksum; its first byte, 0x42 instead of
// 0x41, gives it away.
test.each([
  ['a contract', usdt, true],
  ['one that nobody uses', unusedTronAddress(), true],
  ['one other character', usdt.replace('7', '8'), false],
  ['blanks around it', ` ${usdt}`, false],
  [
    'another chain with the same first letter',
    createBase58check(sha256).encode(Uint8Array.of(0x42, ...new Array(20).fill(0))),
    false,
  ],
  ['nothing', '', false],
])('%s', (_, text, valid) => {
  expect(isValidTronAddress(text)).toBe(valid);
});
