/*
 * Exercises `KeyFile` on the file system of a fake device, with a Bitcoin form that keeps a
 * mnemonic and a path. Each test starts with an empty pair of both. Content gets to the one shared
 * path either through `write` or as raw text, and `read` then has to open, move or refuse it. The
 * raw way is what lets a test place files that `write` would not make.
 */
import { beforeEach, expect, test } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import type { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FileSystemError } from '#/platform/files/file_system';
import { WalletException } from '../error/exceptions';
import { KeyFile } from './key_file';

const path = '/support/wallet_bitcoin_1';
/**
 * Has 44 characters: 42 of the base64url alphabet, then `8` and `=`. That fits the pattern of
 * `isWalletSecretPassword`, so `write` picks version 2 for it.
 */
const appPassword = '4OHi4-Tl5ufo6err7O3u7_Dx8vP09fb3-Pn6-_z9_v8=';
const seed = { mnemonic: 'abandon', path: 'standard' };

/** Of version 1, sealed with another program. */
const oldFile = {
  v: 1,
  kdf: 'ignored',
  iter: 1,
  salt: 'AAECAwQFBgcICQoLDA0ODw==',
  nonce: 'AAECAwQFBgcICQoL',
  ct: 'YWqNypl/Z9OY0TQNMRyq7ivPRwXRUkjlM6QjT0UqHbivlqCVfTvhY48zk2EWsWnyluPcW9+gbYE=',
};

let files: FakeFileSystem;
let keyFile: KeyFile<typeof seed>;
beforeEach(() => {
  files = createFakeDevice().files;
  keyFile = new KeyFile(files, {
    chain: 'bitcoin',
    label: 'Bitcoin',
    parse: (payload) => ({ mnemonic: payload.text('mnemonic'), path: payload.text('path') }),
  });
});

const read = (password: string) => keyFile.read({ path, password });
const storedFile = async () => JSON.parse(await files.readText(path));

test.each([
  ['of the app', appPassword, { v: 2, kdf: 'hkdf-sha256' }],
  ["of a person's own", "a person's", { v: 1, kdf: 'pbkdf2-hmac-sha256', iter: 100_000 }],
])('a password %s gives the file its form', async (_, password, form) => {
  await keyFile.write({ path, password }, seed);
  const first = await storedFile();
  expect(first).toMatchObject(form);
  expect(await read(password)).toEqual(seed);
  // `read` goes by the version in the file, not by the form of the password, so both rows reach
  // decryption and end in the same message.
  await expect(read('another')).rejects.toEqual(
    new WalletException('Could not decrypt the Bitcoin wallet file (wrong password or corrupted file)'),
  );
  await keyFile.write({ path, password }, seed);
  const second = await storedFile();
  // The same seed under the same password must still give other bytes, since each write draws a
  // new salt and nonce.
  expect([second.salt, second.nonce, second.ct]).not.toContain(first.ct);
  expect(second.salt).not.toBe(first.salt);
});

// `oldFile` passes although its `kdf` is `ignored`, because the version 1 parser reads only
// `iter`, `salt`, `nonce` and `ct`. The first read moves the file before it returns, so the second
// one opens version 2.
test('a file of version 1 is moved to version 2, unless a person chose its password', async () => {
  await files.writeText(path, JSON.stringify(oldFile));
  expect(await read(appPassword)).toEqual(seed);
  expect(await storedFile()).toMatchObject({ v: 2 });
  expect(await read(appPassword)).toEqual(seed);

  await keyFile.write({ path, password: "a person's" }, seed);
  await read("a person's");
  expect(await storedFile()).toMatchObject({ v: 1 });
});

const invalid = 'Bitcoin wallet file is not a valid keystore';

// The work factors lie just outside the accepted range of 1 to 1,000,000. Version 3 fails in the
// version 2 parser, which gets whatever is not version 1.
test.each([
  ['no JSON', '{', invalid],
  ['no object', '[]', invalid],
  ['no work factor', JSON.stringify({ ...oldFile, iter: '1' }), invalid],
  ['too little work', JSON.stringify({ ...oldFile, iter: 0 }), invalid],
  ['endless work', JSON.stringify({ ...oldFile, iter: 1_000_001 }), invalid],
  ['another version', JSON.stringify({ ...oldFile, v: 3 }), invalid],
])('a file with %s is refused', async (_, text, message) => {
  await files.writeText(path, text);
  await expect(read(appPassword)).rejects.toEqual(new WalletException(message));
  // A refused file must stay as it was, byte for byte.
  expect(await files.readText(path)).toBe(text);
});

test('a file that the device keeps back now is told from one that is no keystore', async () => {
  await keyFile.write({ path, password: appPassword }, seed);
  const busy = new FileSystemError('EBUSY', path, 'Somebody copies it');
  // Only `readText` fails, so `exists` still answers and the error is not taken for a missing
  // file.
  files.fail = (operation) => (operation === 'readText' ? busy : null);
  await expect(read(appPassword)).rejects.toMatchObject({ message: invalid, cause: busy });
  files.fail = () => null;
  // The byte 0xff occurs in no UTF-8 text. That is a fault of the content, so the exception is
  // expected without a cause.
  await files.writeBytes(path, Uint8Array.of(0xff));
  await expect(read(appPassword)).rejects.toEqual(new WalletException(invalid));
});

test('a missing file and a payload without its members are told apart', async () => {
  await expect(read(appPassword)).rejects.toThrow(`Bitcoin wallet file not found at "${path}"`);
  // `write` takes any JSON object, so the number is sealed without complaint. Decryption then
  // succeeds and it is the form's `parse` that throws, hence a message that does not blame the
  // password.
  await keyFile.write({ path, password: appPassword }, { mnemonic: 'abandon', path: 7 });
  await expect(read(appPassword)).rejects.toEqual(
    new WalletException('Bitcoin wallet file payload is malformed'),
  );
});
