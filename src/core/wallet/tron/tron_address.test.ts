/*
 * Tests which texts pass as a Tron address and how a token's asset id maps back to its contract.
 */
import { createBase58check } from '@scure/base';
import { expect, test } from 'vitest';
import { sha256 } from '../../crypto/sha256';
import { isValidTronAddress } from './tron_address';
import { tronTokenAssetId, tronTokenContractOf } from './tron_token_asset_id';
import { unusedTronAddress } from './unused_tron_address';

const usdt = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

// The blanks case shows that validation doesn't trim, so callers have to. The case of another
// chain has a correct checksum and fails on its first byte, 0x42, alone.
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

test('the asset id of a token names its contract', () => {
  expect(tronTokenContractOf(tronTokenAssetId(` ${usdt}\n`))).toBe(usdt);
  // The native coin, a blank after the colon and another chain's prefix each give null, so none is
  // mistaken for a token contract.
  expect(['tron:native', `tron: ${usdt}`, `ethereum:${usdt}`].map(tronTokenContractOf)).toEqual([
    null,
    null,
    null,
  ]);
});
