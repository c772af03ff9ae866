/*
 * Checks a small JSON state file: what it writes, what it accepts when reading, and when it gives
 * an empty object. Content that can't be used reads as empty, but a failing disk has to be
 * reported.
 */
import { expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { LocalStateFile } from './local_state_file';

const path = '/support/cloud_backup/state/a.json';

test('what was written comes back, and marks the file as its own', async () => {
  const files = new FakeFileSystem();
  const file = new LocalStateFile(files, path, 'tw-backup-a');
  expect(await file.read()).toEqual({});
  await file.write({ state: { count: 1 } });
  expect(await files.readText(path)).toBe('{"kind":"tw-backup-a","v":1,"state":{"count":1}}');
  expect(await file.read()).toMatchObject({ state: { count: 1 } });
  await file.delete();
  expect(await file.read()).toEqual({});

  // Without a kind the value is written as it is, with neither kind nor version around it.
  const unmarked = new LocalStateFile(files, path, null);
  await unmarked.write({ sealed: true });
  expect(await files.readText(path)).toBe('{"sealed":true}');
  expect(await unmarked.read()).toEqual({ sealed: true });
});

// The cases are broken JSON, bytes that are not valid UTF-8, the mark of another kind, and JSON
// that is no object. None of them may block a later write.
test.each([
  ['cut off', '{"kind":"tw-backup-a","v":1,"st'],
  ['no text', new Uint8Array([0xff, 0xfe])],
  ["another one's", '{"kind":"tw-backup-b","v":1,"state":{}}'],
  ['a list', '[]'],
])('a file that is %s reads as empty and can be replaced', async (_, content) => {
  const files = new FakeFileSystem();
  const file = new LocalStateFile(files, path, 'tw-backup-a');
  await files.makeFolder('/support/cloud_backup/state');
  await files.writeBytes(path, typeof content === 'string' ? new TextEncoder().encode(content) : content);
  expect(await file.read()).toEqual({});
  await file.write({ state: 1 });
  expect(await file.read()).toMatchObject({ state: 1 });
});

test('a disk that fails is not an empty file', async () => {
  const files = new FakeFileSystem();
  const file = new LocalStateFile(files, path, 'tw-backup-a');
  await file.write({ state: 1 });
  // The error must reach the caller. Read as empty, the state that is still on the disk could be
  // overwritten by the next write.
  files.fail = () => new Error('EIO');
  await expect(file.read()).rejects.toThrow('EIO');
});
