/*
 * Runs DataFolder.open and release against a real temporary directory made anew for each test. The
 * tests put the folder into a certain state, often by opening and releasing it first so that its
 * own folders exist, and then check whether the next open succeeds or which message it is refused
 * with. Folders opened through the helper are released when the test finishes.
 */
import { chmod, cp, mkdtemp, readdir, rm, stat, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { DataFolder } from './data_folder';

const log = { info: () => {}, warn: () => {} };
let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-data-'));
  return () => rm(folder, { recursive: true });
});

async function open(path = folder): Promise<DataFolder> {
  const opened = await DataFolder.open(path, log);
  // A test that has released the folder itself gets here a second time, so release is also called
  // on what is released already.
  onTestFinished(() => opened.release());
  return opened;
}

/**
 * The mask drops the file type: a folder's mode of 0o40755 is compared as 0o755.
 */
const rights = async () => (await stat(folder)).mode & 0o777;

test.skipIf(process.platform === 'win32')(
  'an empty folder is closed to other users; one with other things in it is refused as it is',
  async () => {
    // mkdtemp makes the folder with 0o700, which would be accepted without a look at what lies in
    // it.
    await chmod(folder, 0o755);
    await writeFile(join(folder, 'letter.txt'), '');
    await expect(open()).rejects.toThrow('holds other things');
    expect(await rights()).toBe(0o755);

    await rm(join(folder, 'letter.txt'));
    await open();
    expect(await rights()).toBe(0o700);
  },
);

test.skipIf(process.platform !== 'linux')(
  'a folder that takes nothing is told before anything goes wrong',
  async () => {
    await (await open()).release();
    await rm(join(folder, 'support'), { recursive: true });
    // Nobody can write there, not even a user who may do everything.
    await symlink('/proc/self', join(folder, 'support'));
    await expect(open()).rejects.toThrow(/may not use .*support/);
  },
);

test('one host at a time has the folder, and the next one hears where the last one listened', async () => {
  const first = await open();
  await first.hold.notePort(4321);
  // Both opens run in this process, so the lock has to hold within one process too.
  await expect(open()).rejects.toThrow(`is open already (process ${process.pid}`);
  await first.release();

  const second = await open();
  expect(second.hold.port).toBe(4321);
  await second.release();
  // As a power cut may leave it.
  await writeFile(join(folder, 'host.json'), '{"id":"1');
  expect((await open()).hold.port).toBeNull();
});

test('a copy of a folder that is in use can be used beside it', async () => {
  // Stays open during the copy, so whatever marks the folder as in use is copied along and must
  // not count there.
  await open();
  const copy = `${folder}-copy`;
  await cp(folder, copy, { recursive: true });
  onTestFinished(() => rm(copy, { recursive: true }));
  await expect(open(copy)).resolves.toBeInstanceOf(DataFolder);
});

test('where secrets lie, the folder of the wallets is never made anew', async () => {
  await (await open()).release();
  await writeFile(join(folder, 'secrets.entries.copy'), '');
  await writeFile(join(folder, 'preferences.entries'), '');
  await rm(join(folder, 'support'), { recursive: true });
  await expect(open()).rejects.toThrow(/"support".* is missing/);
  expect(await readdir(folder)).not.toContain('support');
});

test('secrets that have nothing beside them are refused until the rest is back', async () => {
  await (await open()).release();
  await writeFile(join(folder, 'secrets.entries'), '');
  await expect(open()).rejects.toThrow('only the passwords are in');
  // A single file among the databases is enough for the secrets no longer to be alone.
  await writeFile(join(folder, 'databases', 'app.db'), '');
  await (await open()).release();
});
