/*
 * Tries `BackupCrypto` at its edges: an empty text, a cut or changed tag, and a key and nonce one
 * byte short.
 */
import { expect, test } from 'vitest';
import { BackupCrypto } from './backup_crypto';

const input = { key: new Uint8Array(32), nonce: new Uint8Array(12), aad: new Uint8Array() };

test('an empty text is a tag alone', async () => {
  const sealed = await BackupCrypto.seal(new Uint8Array(), input);
  expect(sealed).toHaveLength(16);
  expect(await BackupCrypto.open(sealed, input)).toHaveLength(0);
  // Fifteen bytes fail the length check; a changed tag of full length gets as far as the cipher.
  await expect(BackupCrypto.open(sealed.slice(1), input)).rejects.toThrow('ciphertext shorter than its tag');
  await expect(BackupCrypto.open(sealed.with(3, 0), input)).rejects.toThrow('authentication failed');
});

test('keys and nonces have one size', async () => {
  const short = { ...input, key: new Uint8Array(31), nonce: new Uint8Array(11) };
  await expect(BackupCrypto.seal(new Uint8Array(), short)).rejects.toThrow('key must be 32 bytes');
  // The key is checked before the nonce, so it has to be right here. Both come before the
  // ciphertext's length, so an empty one does.
  await expect(BackupCrypto.open(new Uint8Array(), { ...short, key: input.key })).rejects.toThrow(
    'nonce must be 12 bytes',
  );
});
