/*
 * Checks the writers of key files on a fake file system: the order of writes, what stays after a
 * failure, and the move from version 1. All tests use one path, because the lock that orders the
 * writes goes by path. What counts is the seed that can be decrypted from the disk afterwards, and
 * that no temporary file lies beside it.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import type { FakeFileSystem } from '#/platform/files/fake_file_system';
import { WalletException } from '../error/exceptions';
import { SecretGenerator } from '../security/secret_generator';
import { AppLogger } from '../utils/logger';
import { migrateKeystoreToV2, writeKeystoreAtomically, writeKeystoreV2 } from './keystore_file';
import { decryptKeystoreV2, parseKeystoreV2 } from './keystore_v2';

const path = '/support/wallet_solana_1';
const namespace = 'rivevir-ovuvor/solana-keystore/v2';
const password = new SecretGenerator().walletPassword();
const contentOf = (seed: string) =>
  ({ namespace, password, payload: new TextEncoder().encode(seed) }) as const;

let files: FakeFileSystem;
let log: string[];

beforeEach(() => {
  files = createFakeDevice().files;
  log = [];
  AppLogger.init(({ message }) => log.push(message));
});

afterEach(() => AppLogger.init());

async function readSeed(): Promise<string> {
  const keystore = parseKeystoreV2(JSON.parse(await files.readText(path)));
  return new TextDecoder().decode(await decryptKeystoreV2(keystore, namespace, password));
}

const names = async () => (await files.list('/support')).map(({ name }) => name);

test('writes of one file end in the order of their calls, also after one that fails', async () => {
  const key = new Uint8Array(32);
  // All four calls start without waiting for each other, so only the lock on the path decides
  // their order.
  const writes = [
    writeKeystoreV2(files, path, contentOf('first')),
    // A key that is not the password's: nobody could open this file again.
    writeKeystoreV2(files, path, { ...contentOf('lost'), prepared: { key, salt: key.slice(16) } }),
    writeKeystoreAtomically(files, path, 'second'),
    writeKeystoreV2(files, path, contentOf('third')),
  ];
  // The check after writing derives the key from the password and the stored salt, gets another
  // one than the file was sealed with, and fails before the rename.
  await expect(writes[1]).rejects.toEqual(new WalletException('The keystore did not read back as written'));
  await Promise.allSettled(writes);
  // `second` is no keystore at all, so the seed can be read only if the last call also wrote last.
  expect(await readSeed()).toBe('third');
  expect(await names()).toEqual(['wallet_solana_1']);
});

// The three steps cover writing the temporary file, reading it back and putting it in place. An
// error from reading back is thrown as it is, not turned into the message about a bad copy, so
// `full` arrives in every row.
test.each(['writeText', 'readText', 'rename'])('the old file outlives a %s that fails', async (step) => {
  await writeKeystoreV2(files, path, contentOf('old'));
  files.fail = (operation) => (operation === step ? new RangeError('full') : null);
  await expect(writeKeystoreV2(files, path, contentOf('new'))).rejects.toThrow('full');
  // Has to come before `readSeed`, which needs `readText` itself.
  files.fail = () => null;
  expect(await readSeed()).toBe('old');
  expect(await names()).toEqual(['wallet_solana_1']);
});

test('an older file is moved to the new form, unless it changed or that fails', async () => {
  const migrate = (textAsRead: string) =>
    migrateKeystoreToV2(files, path, contentOf('seed'), { coinLabel: 'Solana', textAsRead });
  await files.writeText(path, 'version 1');
  // The text on the disk is `version 1`, not `older`, so the file counts as changed since the
  // caller read it and is left alone.
  expect(await migrate('older')).toBe(false);
  files.fail = (operation) => (operation === 'rename' ? new RangeError('full') : null);
  expect(await migrate('version 1')).toBe(false);
  expect(await files.readText(path)).toBe('version 1');
  files.fail = () => null;
  expect(await migrate('version 1')).toBe(true);
  expect(await readSeed()).toBe('seed');
  // The attempt with `older` logs nothing, and the failed one names only the type of the error,
  // not its text `full`.
  expect(log).toEqual([
    'Keystore: kept a Solana wallet file on format v1; moving it to v2 failed (RangeError).',
    'Keystore: moved a Solana wallet file to format v2.',
  ]);
});
