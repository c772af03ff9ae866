/*
 * Compares `hkdfSha256` with published results for one secret under different salts and infos.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { hkdfSha256 } from './hkdf_sha256';

// RFC 5869, appendices A.1 and A.3.
test.each([
  {
    salt: '000102030405060708090a0b0c',
    info: 'f0f1f2f3f4f5f6f7f8f9',
    key: '3cb25f25faacd57a90434f64d0362f2a2d2d0a90cf1a5a4c5db02d56ecc4c5bf34007208d5b887185865',
  },
  {
    salt: '',
    info: '',
    key: '8da4e775a563c18f715f802a063c5a31b8a11f5c5ee1879ec3454e5f3c738d2d9d201395faa4b61a96c8',
  },
])('HKDF with salt "$salt"', async ({ salt, info, key }) => {
  const secret = new Uint8Array(22).fill(0x0b);
  // SHA-256 gives 32 bytes a block, so 42 take a second block, cut to its first 10 bytes; a
  // shorter length would leave that untested.
  const derived = await hkdfSha256({ secret, salt: hex.decode(salt), info: hex.decode(info), length: 42 });
  expect(hex.encode(derived)).toBe(key);
});
