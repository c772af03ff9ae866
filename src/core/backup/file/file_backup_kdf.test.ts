/*
 * Checks the limits for scrypt parameters against vectors, and the parameters made for new files.
 */
import { expect, test } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { FileBackupKdf, FileBackupKdfPolicy } from './file_backup_kdf';
import vector from './testing/sealed_file.json';

test.each(vector.kdfs)('n $n, r $r, p $p, $saltLength bytes of salt: $accepted', (kdf) => {
  // Only the length of the salt matters to `accepts`, so zeros will do.
  const salt = new Uint8Array(kdf.saltLength);
  expect(FileBackupKdfPolicy.accepts({ ...kdf, salt })).toBe(kdf.accepted);
});

test('new files can be opened, and no two have the same salt', () => {
  const [kdf, other] = [1, 2].map(() => FileBackupKdfPolicy.newKdf(secureRandom));
  // `fromJson` applies the policy as well, so this also shows that the defaults lie within it.
  expect(FileBackupKdf.fromJson(kdf && FileBackupKdf.toJson(kdf))).toEqual(kdf);
  expect(kdf).not.toEqual(other);
});
