/*
 * Lets single file operations fail as if somebody had the file open, and checks that moving files,
 * handling databases and changing the folder's entry get over it. The file modules are spied on,
 * not replaced: apart from the refusals put in, calls reach a real temporary folder, new for each
 * test. The platform reads win32 throughout, since a busy file is waited for only there.
 */
import * as files from 'node:fs';
import * as promisedFiles from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { beforeEach, expect, test, vi } from 'vitest';
import { moveFile } from './atomic_file';
import { openDatabaseFile, removeDatabase } from './databases/database_file';
import { changeUse, readUse } from './folder_use';

vi.mock('node:fs', { spy: true });
vi.mock('node:fs/promises', { spy: true });

/**
 * Read before beforeEach makes the platform win32; afterwards it would be true on every machine.
 */
const isWindows = process.platform === 'win32';
const busy = Object.assign(new Error('A virus scanner has it'), { code: 'EPERM' });
let folder: string;

beforeEach(() => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32');
  folder = files.mkdtempSync(join(tmpdir(), 'wallet-scanned-'));
  return () => {
    vi.restoreAllMocks();
    files.rmSync(folder, { recursive: true });
  };
});

test('a file on Windows that somebody looks into is replaced a moment later', async () => {
  const [from, to] = [join(folder, 'new'), join(folder, 'old')];
  files.writeFileSync(from, 'new');
  files.writeFileSync(to, 'old');
  vi.mocked(promisedFiles.rename).mockRejectedValueOnce(busy);
  await moveFile(from, to);
  expect(files.readFileSync(to, 'utf8')).toBe('new');
});

test('what waited while the computer slept no longer replaces what somebody else has written since', async () => {
  const [from, to] = [join(folder, 'new'), join(folder, 'old')];
  files.writeFileSync(from, 'of before');
  const later = Date.now() + 60_000;
  // The timer fires during the 20 ms pause that follows the refusal. It sets the clock a minute
  // on, past the limit of 5,000 ms, so the move gives up instead of trying again over the other's
  // file.
  vi.mocked(promisedFiles.rename).mockImplementationOnce(async () => {
    setTimeout(() => {
      vi.spyOn(Date, 'now').mockReturnValue(later);
      files.writeFileSync(to, 'of somebody else');
    });
    throw busy;
  });
  await expect(moveFile(from, to)).rejects.toBe(busy);
  expect(files.readFileSync(to, 'utf8')).toBe('of somebody else');
});

test('so is a database begun and removed', () => {
  const file = join(folder, 'app.db');
  vi.mocked(files.renameSync).mockImplementationOnce(() => {
    throw busy;
  });
  openDatabaseFile(file).close();
  vi.mocked(files.rmSync).mockImplementationOnce(() => {
    throw busy;
  });
  removeDatabase(file);
  expect(files.readdirSync(folder)).toEqual([]);
});

test('who copies the data folder keeps nobody from writing there', async () => {
  const use = { id: 'a', place: '', computer: '', pid: 1, since: 1, port: null, beat: 1, ended: false };
  // Without `create` the open would fail with ENOENT, as the folder is still empty.
  await changeUse(folder, () => use, { create: true });
  vi.mocked(promisedFiles.open).mockRejectedValueOnce(Object.assign(new Error('Copied'), { code: 'EBUSY' }));
  await changeUse(folder, () => ({ ...use, beat: 2 }));
  expect(await readUse(folder)).toEqual({ ...use, beat: 2 });
});

// Only a real Windows refuses to open a file that is held in this way.
test.runIf(isWindows)('a database that somebody copies is opened when that is done', async () => {
  const file = join(folder, 'app.db');
  openDatabaseFile(file).close();
  // Node has no name for the flag by which nobody else may open a file.
  const copying = `const { closeSync, openSync } = require('node:fs');
    const file = openSync(${JSON.stringify(file)}, 0x10000000);
    require('node:worker_threads').parentPort.postMessage('opened');
    setTimeout(() => closeSync(file), 100);`;
  // Opening a database blocks this thread, so a timer here could not close the file meanwhile; the
  // worker's can.
  const copier = new Worker(copying, { eval: true });
  await new Promise((resolve) => copier.once('message', resolve));
  openDatabaseFile(file).close();
});
