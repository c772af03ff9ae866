/*
 * Checks which kind of error each sort of bad input gives. Altered files come from a JSON fixture
 * and are opened with its password; input that is no backup at all must be refused by inspecting
 * alone.
 */
import { expect, test } from 'vitest';
import { replaced } from '../format/testing/replaced';
import { utf8Bytes } from '../format/utf8_bytes';
import { maxBackupFileBytes } from './file_backup_envelope';
import { inspectFileBackup, openFileBackup } from './open_file_backup';
import damaged from './testing/damaged_files.json';

interface Case {
  readonly what: string;
  readonly text?: string;
  readonly changes?: string[][];
  /** Null: it opens. */
  readonly error: string | null;
  readonly detail?: string;
}

test.each<Case>(damaged.cases)('$what: $error', async ({ changes = [], detail, error, text }) => {
  // A case either brings its whole text or changes the fixture's shared text; with neither, that
  // text is used as it is.
  const bytes = utf8Bytes(text ?? replaced(damaged.text, changes));
  const opening = openFileBackup({ bytes, password: damaged.password });
  if (error === null) {
    expect((await opening).header.generationId).toBe('gen_test');
  } else {
    await expect(opening).rejects.toMatchObject({ name: 'FileBackupException', kind: error, detail });
  }
});

// The last two rows mark the limit. A 1 padded with spaces to exactly 33,554,432 bytes is still
// read as JSON and fails only for its content; one byte more is refused for its size.
test.each([
  ['a photo', new Uint8Array([0xff, 0xd8, 0xff, 0xe0]), 'not JSON'],
  ['an empty file', new Uint8Array(), 'not JSON'],
  ['one of the largest size', utf8Bytes('1'.padEnd(maxBackupFileBytes)), 'no magic'],
  ['a larger one', new Uint8Array(maxBackupFileBytes + 1), 'too large (33554433 B)'],
])('%s is no backup', async (_, bytes, detail) => {
  await expect(inspectFileBackup(bytes)).rejects.toMatchObject({ kind: 'notABackup', detail });
});
