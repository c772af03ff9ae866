/*
 * Holds `AccountKeyset` to fixed vectors for derivation, storage and wrapping, so a change that
 * would leave stored keys unreadable fails here. One keyset is read from the vectors when the
 * module loads and is shared, so a test that needs a changed or destroyed one builds its own from
 * the storage form.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from './account_keyset';
import { BackupCrypto } from './backup_crypto';
import { canonicalJson } from './json/canonical_json';
import { parseBackupJson } from './json/parse_backup_json';
import { drawnFrom } from './testing/drawn_from';
import vectors from './testing/keys.json';

const keyset = AccountKeyset.fromStorageJson(parseBackupJson(vectors.keyset.record));

test.each(vectors.hkdf)('derives a key for "$info"', async ({ inputKey, key, ...use }) => {
  expect(hex.encode(await BackupCrypto.deriveKey(hex.decode(inputKey), use))).toBe(key);
});

test('is stored as it was read', () => {
  expect(canonicalJson(keyset.toStorageJson())).toBe(vectors.keyset.record);
  // `JSON.stringify` keeps the order in which the fields were set, so this also pins their order.
  expect(JSON.stringify(keyset.toStorageJson())).toBe(vectors.keyset.storage);
});

test.each(vectors.wraps)('wraps a data key for $context', async ({ context, dataKey, nonce, wrapped }) => {
  const key = hex.decode(dataKey);
  // The nonce comes from the vector, which makes the result repeatable: nonce, ciphertext and tag,
  // 12 + 32 + 16 = 60 bytes.
  expect(hex.encode(await keyset.wrapDataKey(key, context, drawnFrom(nonce)))).toBe(wrapped);
  expect(hex.encode(await keyset.unwrapDataKey(hex.decode(wrapped), context))).toBe(dataKey);
});

test('a data key opens only with its keyset and for what it protects', async () => {
  const context = 'gen_a';
  const bytes = await keyset.wrapDataKey(new Uint8Array(32), context, secureRandom);
  // The root key stays the same. The id alone is enough to fail, as it salts the wrap key and is
  // part of the authenticated data.
  const other = AccountKeyset.fromStorageJson({ ...keyset.toStorageJson(), keysetId: 'ks_other' });
  await expect(keyset.unwrapDataKey(bytes, 'gen_other')).rejects.toThrow('authentication failed');
  await expect(other.unwrapDataKey(bytes, context)).rejects.toThrow('authentication failed');
  // With 59 bytes it stops at the length check, before a key is derived.
  await expect(keyset.unwrapDataKey(bytes.slice(1), context)).rejects.toThrow(
    'wrapped data key has wrong length',
  );
});

// Each change is laid over a valid record, so one field at a time is wrong. `AAAA` is proper
// base64 but decodes to 3 bytes, so the constructor rejects it, not the decoder.
test.each([
  ['not a tw-backup keyset record', { kind: 'tw-backup-keysets' }],
  ['not a tw-backup keyset record', { v: 2 }],
  ['rootKey is not base64', { rootKey: '*' }],
  ['rootKey must be 32 bytes', { rootKey: 'AAAA' }],
  ['keysetId must not be empty', { keysetId: '' }],
  ['version must be >= 1', { version: 0 }],
  ['"createdAtMs" is not an integer', { createdAtMs: '5' }],
])('%s: %o', (message, change) => {
  expect(() => AccountKeyset.fromStorageJson({ ...keyset.toStorageJson(), ...change })).toThrow(message);
});

test('a destroyed one wraps nothing, and no text shows the key', async () => {
  // Each keyset holds its own key bytes, so wiping this one leaves the shared one usable.
  const copy = AccountKeyset.fromStorageJson(keyset.toStorageJson());
  copy.destroy();
  await expect(copy.wrapDataKey(new Uint8Array(32), 'gen_a', drawnFrom('00'.repeat(12)))).rejects.toThrow();
  expect(String(keyset)).toBe('AccountKeyset(ks_HNL5gcTiIMjqbpFH v1, created 1767225600000)');
  // The root key is a `#` field, which `JSON.stringify` doesn't see.
  expect(JSON.stringify(keyset)).not.toContain('rootKey');
});
