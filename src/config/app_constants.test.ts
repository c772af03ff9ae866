/*
 * Checks the address patterns against well-formed and malformed samples, and pins the exact text
 * of wallet ids.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { AppConstants } from './app_constants';

// The Monero rows count characters: "4A" and 93 more make the 95 that the pattern wants, so 94
// more fail. The Solana row ends in a line break, which `$` without the m flag does not skip.
test.each([
  ['bitcoin', 'BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4', true],
  ['bitcoin', '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', true],
  ['bitcoin', 'bitcoin:1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', false],
  ['monero', `4A${'x'.repeat(93)}`, true],
  ['monero', `8A${'x'.repeat(94)}`, false],
  ['monero', `4C${'x'.repeat(93)}`, false],
  ['ethereum', '0xDE0b295669a9FD93d5F28D9Ec85E40f4cb697BAe', true],
  ['ethereum', '0XDE0b295669a9FD93d5F28D9Ec85E40f4cb697BAe', false],
  ['bitcoinCash', 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', true],
  ['bitcoinCash', 'QPM2QSZNHKS23Z7629MMS6S4CWEF74VCWVY22GDX6A', true],
  ['tron', 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', true],
  ['solana', 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v\n', false],
] as const)('%s address %j: %j', (coin, address, isWellFormed) => {
  expect(AppConstants.addressPatterns[coin].test(address)).toBe(isWellFormed);
});

// Written out in full, because an id in a changed format would no longer match what was stored
// under the old one.
test('ids that stored data is found by', () => {
  const coin = CoinType.bitcoinCash;
  expect([AppConstants.walletIdFor(coin, 1_767_225_600_000), AppConstants.realWalletIdFor(coin)]).toEqual([
    'bitcoinCash_1767225600000',
    'primary_bitcoinCash',
  ]);
});
