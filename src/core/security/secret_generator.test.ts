/*
 * Fills the random bytes with 0xfb so that the password contains both `-` and `_`, the two
 * characters in which URL-safe base64 differs from the standard alphabet.
 */
import { expect, test } from 'vitest';
import { SecretGenerator } from './secret_generator';

test('a wallet password is 32 bytes in URL-safe base64, padded', () => {
  const generator = new SecretGenerator((length) => new Uint8Array(length).fill(0xfb));
  expect(generator.walletPassword()).toBe(`${'-_v7'.repeat(10)}-_s=`);
});
