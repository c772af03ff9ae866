import { bytesToHex } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { decodeAbiString, erc20MetadataFrom, hasContractCode } from './abi_answers';

const word = (value: bigint) => value.toString(16).padStart(64, '0');
const padded = (text: string, length = 32) => {
  const bytes = new Uint8Array(length);
  bytes.set(new TextEncoder().encode(text));
  return bytesToHex(bytes);
};

test.each([
  ['an old token', padded('USDC'), 'USDC'],
  ['all 32 bytes in use', padded('x'.repeat(32)), 'x'.repeat(32)],
  ['a text of the ABI', word(32n) + word(4n) + padded('USDC'), 'USDC'],
  ['a text that lies further back', word(64n) + word(7n) + word(3n) + padded('₮'), '₮'],
  ['spaces around it', word(32n) + word(6n) + padded(' USDC '), 'USDC'],
  ['only spaces', padded('   '), null],
  ['nothing', '', null],
  ['half a byte', '012', null],
  ['no digits', 'zz', null],
  ['a control character', padded('US\nDC'), null],
  ['no UTF-8', `ff${padded('', 31)}`, null],
  ['31 bytes', padded('USDC', 31), null],
  ['33 bytes', padded('USDC', 33), null],
  ['an offset beyond the end', word(96n) + word(4n) + padded('USDC'), null],
  ['an endless offset', word(2n ** 256n - 1n) + word(4n), null],
  ['a length beyond the end', word(32n) + word(33n) + padded('USDC'), null],
  ['an endless length', word(32n) + word(2n ** 255n + 4n) + padded('USDC'), null],
])('the text of an answer: %s', (_, answer, text) => {
  expect(decodeAbiString(`0x${answer}`)).toBe(text);
});

test('a token with more decimals than an amount has digits tells none', () => {
  const decimalsOf = (answer: string) => erc20MetadataFrom(answer, '0x', '0x').decimals;
  expect([word(18n), word(77n), word(78n), word(2n ** 200n), '0x', 'none'].map(decimalsOf)).toEqual([
    18,
    77,
    null,
    null,
    null,
    null,
  ]);
});

test('an account without code is no contract', () => {
  expect(['0x', '', '0x00', '0x6080', 'code'].map(hasContractCode)).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
});
