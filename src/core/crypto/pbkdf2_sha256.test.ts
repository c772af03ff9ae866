/*
 * Derives keys from text passwords and compares them in hex with published ones, so a wrong hash
 * or iteration count on the way through `pbkdf2` shows.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { pbkdf2Sha256 } from './pbkdf2_sha256';

const utf8 = (text: string) => new TextEncoder().encode(text);

// RFC 7914, section 11.
test.each([
  {
    password: 'passwd',
    salt: 'salt',
    iterations: 1,
    key: '55ac046e56e3089fec1691c22544b605f94185216dde0465e68b9d57c20dacbc49ca9cccf179b645991664b39d77ef317c71b845b1e30bd509112041d3a19783',
  },
  {
    password: 'Password',
    salt: 'NaCl',
    iterations: 80_000,
    key: '4ddcd8f60b98be21830cee5ef22701f9641a4418d04c0414aeff08876b34ab56a1d425a1225833549adb841b51c9b3176a272bdebba1d078478f62b397f33c8d',
  },
])('PBKDF2 with $iterations iterations', async ({ password, salt, iterations, key }) => {
  // 64 bytes are the 128 hex digits of each key above, and two blocks of SHA-256.
  const derived = await pbkdf2Sha256({ password: utf8(password), salt: utf8(salt), iterations, length: 64 });
  expect(hex.encode(derived)).toBe(key);
});
