/*
 * Saves backups through the channel into a real temporary folder and looks at what lies there
 * afterwards, first for names that are taken, then for a name with a path and a folder that can't
 * be made.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createBackupFileChannel } from './backup_file_channel';

test('a backup is saved beside older ones, and nowhere else', async () => {
  const home = await mkdtemp(join(tmpdir(), 'wallet-downloads-'));
  onTestFinished(() => rm(home, { recursive: true }));
  // Not created here, so the first save has to make it.
  const folder = join(home, 'Downloads');
  const { save } = createBackupFileChannel(async () => folder).connect({ call: () => {} });
  const saveAs = (name: string, text: string) => save?.({ name, bytes: new TextEncoder().encode(text) });
  expect(await saveAs('a.twbackup', 'old')).toBe(true);
  expect(await saveAs('a.twbackup', 'new')).toBe(true);
  // The second save finds the name taken and goes on to copy 1. The exact list also shows that no
  // `.part` file is left.
  expect((await readdir(folder)).sort()).toEqual(['a (1).twbackup', 'a.twbackup']);
  expect(await readFile(join(folder, 'a.twbackup'), 'utf8')).toBe('old');
  expect(await readFile(join(folder, 'a (1).twbackup'), 'utf8')).toBe('new');
  // The base name of `../b` is `b`, which differs from the name given, so the call is refused
  // before a file is reserved.
  await expect(saveAs('../b', 'x')).rejects.toMatchObject({ code: 'bad_arguments' });

  await rm(folder, { recursive: true });
  // A plain file in the folder's place makes `mkdir` fail, and that has to reach the caller.
  await writeFile(folder, 'not a folder');
  await expect(saveAs('c', 'x')).rejects.toThrow();
});
