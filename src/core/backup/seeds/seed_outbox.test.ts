/*
 * Checks the outbox against a stored vector and against records made on the spot. The vector fixes
 * the keyset, the random draws and the time, so sealing its record must give exactly its file, and
 * its damaged variants show which error `open` throws. Each test gets a new fake file system, and
 * `outboxWith` builds an outbox on it, with another source of randomness where a test needs one.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from '../format/account_keyset';
import { BackupCryptoException } from '../format/backup_exceptions';
import { canonicalJson } from '../format/json/canonical_json';
import { parseBackupJson } from '../format/json/parse_backup_json';
import { SeedRecord } from '../format/seeds/seed_record';
import { drawnFrom } from '../format/testing/drawn_from';
import { replaced } from '../format/testing/replaced';
import { seedRecord } from '../format/testing/seed_texts';
import { KeysetMismatchOutboxException, MalformedOutboxEntryException } from './outbox_exceptions';
import { SeedOutbox } from './seed_outbox';
import vector from './testing/outbox.json';

const folder = '/support/cloud_backup';
const keyset = AccountKeyset.fromStorageJson(parseBackupJson(vector.keyset));
const otherKeyset = AccountKeyset.generate('ks_other', 1, secureRandom);
const pathOf = (entryId: string) => `${folder}/outbox/${entryId}.sealed`;

let files: FakeFileSystem;
/**
 * `prepare` makes only the backup's folder. The one for the outbox inside it is left to `put`.
 */
const outboxWith = (random = secureRandom) =>
  new SeedOutbox({ files, folder, random, prepare: () => files.makeFolder(folder) });

beforeEach(async () => {
  files = new FakeFileSystem();
  await files.makeFolder(`${folder}/outbox`);
});

test('a phrase is sealed as other devices seal it, and opened again', async () => {
  await files.writeText(pathOf(vector.entryId), vector.file);
  const record = await outboxWith().open(vector.entryId, keyset);
  // An opened entry may be of another kind, so this narrows the type for the lines below.
  if (!(record instanceof SeedRecord)) {
    return expect.fail('no record');
  }
  expect(canonicalJson(record.toJson())).toBe(vector.record);
  expect(SeedOutbox.entryIdFor(record.fingerprint)).toBe(vector.entryId);

  // Takes both folders away, so `put` has to make them again before it writes.
  await files.deleteTree(folder);
  // Sealing draws random bytes: only with the vector's own draws can the text be compared as a
  // whole.
  const info = await outboxWith(drawnFrom(vector.random)).put(record, keyset, vector.capturedAtMs);
  expect(info).toEqual({ entryId: vector.entryId, keysetId: keyset.keysetId });
  expect(await files.readText(pathOf(vector.entryId))).toBe(vector.file);
});

const errors = {
  malformed: MalformedOutboxEntryException,
  crypto: BackupCryptoException,
  keysetMismatch: KeysetMismatchOutboxException,
};

interface Damage {
  readonly what: string;
  readonly changes: string[][];
  /**
   * The entry id to store the file under, where it differs from the vector's.
   */
  readonly name?: string;
  readonly error: string;
  readonly detail?: string;
}

test.each<Damage>(vector.damaged)('$what: does not open, and stops no other', async (damage) => {
  // The default is the message of a keyset mismatch, cut off before the rest of the second id.
  const { changes, detail = 'sealed under ks_other, have ks_', error, name = vector.entryId } = damage;
  const outbox = outboxWith();
  await files.writeText(pathOf(name), replaced(vector.file, changes));
  // One promise for both expectations, so the file is opened once and its class and message belong
  // to the same error.
  const opening = outbox.open(name, keyset);
  await expect(opening).rejects.toThrow(errors[error as keyof typeof errors]);
  await expect(opening).rejects.toThrow(detail);

  const sound = seedRecord('<solana>');
  await outbox.put(sound, keyset, 1);
  // Both keysets are given, so a file that merely names `ks_other` finds that keyset and still
  // must not open.
  const { entries, unopenable } = await outbox.openAllWith([keyset, otherKeyset]);
  expect(entries.map(({ fingerprint }) => fingerprint)).toEqual([sound.fingerprint]);
  expect(unopenable).toEqual([name]);
});

test('each wallet has one entry, the latest', async () => {
  const outbox = outboxWith();
  const zano = seedRecord('<zano>');
  const monero = seedRecord('<monero>');
  await outbox.put(zano, keyset, 1);
  await outbox.put(monero, keyset, 1);
  // The new name leaves the fingerprint as it was, so the entry id is the same and this file
  // replaces the first: three puts, two entries.
  await outbox.put(zano.copyWith({ displayName: 'New' }), otherKeyset, 2);
  const zanoEntry = { entryId: SeedOutbox.entryIdFor(zano.fingerprint), keysetId: 'ks_other' };
  expect(await outbox.list()).toHaveLength(2);
  expect(await outbox.list()).toContainEqual(zanoEntry);
  // The zano entry is sound, but its keyset isn't given, which also counts as unopenable.
  expect(await outbox.openAllWith([keyset])).toMatchObject({
    entries: [{ coin: 'monero' }],
    unopenable: [zanoEntry.entryId],
  });
  expect(await outbox.open(zanoEntry.entryId, otherKeyset)).toMatchObject({ displayName: 'New' });

  await outbox.remove(zanoEntry.entryId);
  expect(await outbox.list()).toEqual([
    { entryId: SeedOutbox.entryIdFor(monero.fingerprint), keysetId: keyset.keysetId },
  ]);
  await outbox.clear();
  // The folder itself is gone now, which reads as an empty outbox and not as an error.
  expect([await outbox.list(), await outbox.open(zanoEntry.entryId, keyset)]).toEqual([[], null]);
});

test('a disk that fails makes no phrase count as lost', async () => {
  const outbox = outboxWith();
  await outbox.put(seedRecord('<zano>'), keyset, 1);
  // Only reading the bytes fails, so the entry is still found. The error must pass through: listed
  // as unopenable, a sound phrase would look damaged.
  files.fail = (operation) => (operation === 'readBytes' ? new Error('EIO') : null);
  await expect(outbox.openAllWith([keyset])).rejects.toThrow('EIO');
});
