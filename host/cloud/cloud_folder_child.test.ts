/*
 * Runs the folder's process on a temporary directory, first killing it amid writes, then letting
 * calls hang. In the first test a CloudFolder inside the test's own process reads what the killed
 * ones left, so both sides need the same folder and password. In the second, one CloudFolderChild
 * outlives a process that stopped answering.
 */
import { randomBytes } from 'node:crypto';
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { beforeEach, expect, test } from 'vitest';
import { CloudFolder } from './cloud_folder';
import { CloudFolderChild } from './cloud_folder_child';

const password = 'correct horse battery';
const cost = 16;

let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-cloud-'));
  return () => rm(folder, { recursive: true, force: true });
});

const startChild = () => new CloudFolderChild({ folder, password, cost }, { dataFolder: folder });

test('a host that is killed while it writes leaves no half object that counts', async () => {
  const bytes = randomBytes(4_000_000);
  const reader = new CloudFolder({ folder, password, cost, writer: 'reader' });
  await reader.authorize();
  let cutOff = 0;
  for (let round = 0; round < 20; round += 1) {
    const child = startChild();
    // Waits until the process is up, so that the random delay below falls into the write and not
    // into the start.
    await child.call(20_000, 'call', 'accountStatus', []);
    const put = child.call(20_000, 'call', 'put', ['generation', `gen_${round}`, bytes, {}]);
    // Handled before the wait, or a rejection during it would count as unhandled.
    const outcome = put.then(
      () => 'stored',
      () => 'cut off',
    );
    await wait(Math.random() * 25);
    await child.close();
    if ((await outcome) === 'cut off') {
      cutOff += 1;
    } else {
      expect((await reader.fetch('generation', `gen_${round}`)).bytes.length).toBe(bytes.length);
    }
  }
  // Had every write finished before its kill, the rounds would have shown nothing about half
  // objects.
  expect(cutOff).toBeGreaterThan(0);
  for (const { stableId } of await reader.list('generation')) {
    expect((await reader.fetch('generation', stableId)).bytes.length).toBe(bytes.length);
  }

  const next = startChild();
  await next.call(20_000, 'call', 'put', ['generation', 'gen_last', bytes, {}]);
  await next.close();
  expect((await readdir(join(folder, 'Rivevir Ovuvor'))).filter((name) => name.endsWith('.tmp'))).toEqual([]);
});

test('a folder that hangs is given up, and asked anew by the next call', async () => {
  const child = startChild();
  await child.call(20_000, 'call', 'authorize', []);
  // Still waiting when the 50 ms call gives up, it keeps the first process from being killed
  // there; `close` ends both.
  const slow = child.call(20_000, 'hang').catch((error) => error.message);
  await expect(child.call(50, 'hang')).rejects.toMatchObject({
    code: 'offline',
    message: 'the folder does not answer',
  });
  expect(await child.call(20_000, 'call', 'list', ['generation'])).toEqual([]);
  await child.close();
  expect(await slow).toBe('the process of the folder has ended');
});
