import { expect, test } from 'vitest';
import { FileBackupPassword } from './file_backup_password';

test.each([
  ['🐢'.repeat(7), 'tooShort'],
  ['🐢'.repeat(8), null],
  // An accent that is a character of its own counts together with its letter.
  ['e\u0301'.repeat(7), 'tooShort'],
  // One character that stands for three.
  ['ﬃ'.repeat(3), null],
  ['a'.repeat(256), null],
  ['a'.repeat(257), 'tooLong'],
])('%s: %s', (password, problem) => {
  expect(FileBackupPassword.check(password)).toBe(problem);
});

test('a password typed on another keyboard is the same', () => {
  expect(FileBackupPassword.same('caf\u00e9 ½', 'cafe\u0301 1⁄2')).toBe(true);
  expect(FileBackupPassword.same('café', 'cafe')).toBe(false);
});
