import { chmod, mkdtemp, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { DataFolder } from './data_folder';

let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-data-'));
  return () => rm(folder, { recursive: true });
});

const rights = async () => (await stat(folder)).mode & 0o777;

test.skipIf(process.platform === 'win32')(
  'an empty folder is closed to other users; one with other things in it is refused as it is',
  async () => {
    await chmod(folder, 0o755);
    await writeFile(join(folder, 'letter.txt'), '');
    await expect(DataFolder.open(folder)).rejects.toThrow('holds other things');
    expect(await rights()).toBe(0o755);

    await rm(join(folder, 'letter.txt'));
    (await DataFolder.open(folder)).release();
    expect(await rights()).toBe(0o700);
  },
);

test('one host at a time has the folder, and the next one hears where the last one listened', async () => {
  const first = await DataFolder.open(folder);
  await first.noteUse(4321);
  await expect(DataFolder.open(folder)).rejects.toThrow(`is open already (process ${process.pid}`);
  first.release();

  const second = await DataFolder.open(folder);
  expect(second.lastPort).toBe(4321);
  second.release();
  // As a host leaves it that was killed while it wrote.
  await writeFile(join(folder, 'host.json'), '{"pid":1');
  const third = await DataFolder.open(folder);
  expect(third.lastPort).toBeNull();
  third.release();
});
