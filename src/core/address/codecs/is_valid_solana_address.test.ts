/*
 * Checks length, alphabet and trimming.
 */
import { expect, test } from 'vitest';
import { isValidSolanaAddress } from './is_valid_solana_address';

// Each leading "1" is one zero byte, so 32 of them decode to exactly 32 bytes.
test.each([
  ['the system program', '1'.repeat(32), true],
  ['an address between blanks', ' EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v\n', true],
  ['33 bytes', '1'.repeat(33), false],
  ['a character that base58 lacks', `${'1'.repeat(31)}0`, false],
  ['nothing', '', false],
])('%s', (_, text, valid) => {
  expect(isValidSolanaAddress(text)).toBe(valid);
});
