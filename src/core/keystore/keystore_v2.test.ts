/*
 * Checks the version 2 format against a fixed file, and the pattern that decides which passwords
 * may use it. The fixed file guards compatibility: a change to the derivation or the associated
 * data would fail here, while a round trip through the app's own code would still pass.
 */
import { expect, test } from 'vitest';
import { isWalletSecretPassword } from './is_wallet_secret_password';
import { decryptKeystoreV2, type KeystoreNamespace, parseKeystoreV2 } from './keystore_v2';

/** Sealed with another program. */
const password = '4OHi4-Tl5ufo6err7O3u7_Dx8vP09fb3-Pn6-_z9_v8=';
const namespace = 'rivevir-ovuvor/bitcoin-keystore/v2';
const file = {
  v: 2,
  kdf: 'hkdf-sha256',
  salt: 'AAECAwQFBgcICQoLDA0ODw==',
  nonce: 'AAECAwQFBgcICQoL',
  ct: 'bAEbnWDDQMHZYju78YZAt0phEkk3yGDVzwszCFyR7vsYvF9l/OI=',
};

test('a key file opens with its own password and chain only', async () => {
  const open = (chain: KeystoreNamespace, secret: string) =>
    decryptKeystoreV2(parseKeystoreV2(file), chain, secret);
  expect(new TextDecoder().decode(await open(namespace, password))).toBe('{"mnemonic":"abandon"}');
  // The namespace goes into both the key derivation and the associated data, so the right password
  // alone does not open the file.
  await expect(open('rivevir-ovuvor/evm-keystore/v2', password)).rejects.toThrow();
  await expect(open(namespace, password.toLowerCase())).rejects.toThrow();
});

const wrongSize = 'v2 keystore salt or nonce has the wrong size';

// Each change is laid over the good file, so one member is wrong at a time. The short salt decodes
// to 15 bytes instead of 16, and the salt used as a nonce has 16 instead of 12.
test.each([
  [{ v: 1 }, 'not a v2 keystore'],
  [{ kdf: 'pbkdf2-hmac-sha256' }, 'not a v2 keystore'],
  [{ ct: null }, 'not a v2 keystore'],
  [{ ct: 'bAEb!' }, 'not a v2 keystore'],
  [{ salt: 'AAECAwQFBgcICQoLDA0O' }, wrongSize],
  [{ nonce: file.salt }, wrongSize],
])('a file with %j is refused', (change, message) => {
  expect(() => parseKeystoreV2({ ...file, ...change })).toThrow(
    expect.objectContaining({ name: 'FormatException', message }),
  );
});

// 32 bytes are 256 bits, but 43 characters hold 258, so the last one must end in two zero bits:
// `8` is 60 and passes, `9` is 61 and does not. The row with a line break holds because `$`
// without the `m` flag matches only at the very end.
test.each([
  [password, true],
  [password.slice(0, -1), false],
  [password.replace('=', 'A'), false],
  [password.replace('_', '/'), false],
  [password.replace('8=', '9='), false],
  [`${password}\n`, false],
  ['123456', false],
])('%j is a wallet secret: %j', (text, expected) => {
  expect(isWalletSecretPassword(text)).toBe(expected);
});
