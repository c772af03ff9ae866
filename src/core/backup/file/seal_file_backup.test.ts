/*
 * Checks sealing against a fixed fixture and against the opener. With given random bytes the
 * output must match a known hash, and opening must give back the same sections. A file too large
 * to be read again must fail while it is sealed.
 */
import { expect, test } from 'vitest';
import { BackupCrypto } from '../format/backup_crypto';
import { parseBackupJson } from '../format/json/parse_backup_json';
import { drawnFrom } from '../format/testing/drawn_from';
import { utf8Bytes } from '../format/utf8_bytes';
import { FileBackupKdf } from './file_backup_kdf';
import { fileBackupSections } from './file_backup_sections';
import { inspectFileBackup, openFileBackup } from './open_file_backup';
import { fromPieces } from './payload_pieces';
import { sealFileBackup } from './seal_file_backup';
import vector from './testing/sealed_file.json';

const sections = new Map(Object.entries(vector.sections).map(([name, text]) => [name, utf8Bytes(text)]));
const request = {
  password: vector.password,
  kdf: FileBackupKdf.fromJson(parseBackupJson(vector.kdf)),
  header: vector.header,
  sections,
};

test('the same password, texts and random bytes always give the same file, which opens again', async () => {
  const bytes = await sealFileBackup(request, drawnFrom(vector.random));
  // Any change in the bytes of the format shows up here, even one that sealing and opening would
  // agree on.
  expect(BackupCrypto.sha256Hex(bytes)).toBe(vector.sha256);
  expect(await inspectFileBackup(bytes)).toEqual({ createdAtMs: vector.header.createdAtMs });
  // Each of these must open the file, although it was sealed with vector.password.
  for (const password of vector.samePasswords) {
    const { pieces } = await openFileBackup({ bytes, password });
    // Goes the whole way back, from pieces to payload to section texts, so it covers the splitting
    // too.
    const { plaintexts } = await (await fromPieces(pieces)).toSealable(fileBackupSections);
    expect(plaintexts).toEqual(sections);
  }
  for (const password of vector.wrongPasswords) {
    await expect(openFileBackup({ bytes, password })).rejects.toMatchObject({ kind: 'wrongPassword' });
  }
});

test('a file that nobody could open again is not handed out', async () => {
  // The section has 26 × 1,024 × 1,024 = 27,262,976 bytes, which is below the limit of 33,554,432.
  // Only the finished file, which carries it as text, goes over. In the map, this entry replaces
  // an earlier one named contacts.
  const large = new Map([...sections, ['contacts', new Uint8Array(26 * 1024 * 1024)]]);
  const kdf = { ...request.kdf, n: 2 ** 14 };
  await expect(sealFileBackup({ ...request, kdf, sections: large })).rejects.toThrow('too large');
});
