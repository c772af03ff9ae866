/*
 * Drives the cloud store from the app's side, through a running host, down to a temporary folder
 * that plays the cloud drive. The host, the folder and the stored `gen_a` are shared by all tests,
 * so their order matters: the counts build on what earlier tests left, and the last test removes
 * the folder. Faults are set by a control command and cleared after each test.
 */
import { mkdir, mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { hasCloudStore } from '#/core/backup/transport/has_cloud_store';
import type { CloudFault } from '../../cloud/cloud_faults';
import { type CloudPhone, startCloudPhone } from '../../testing/cloud_phone';

const bytes = new TextEncoder().encode('a sealed backup');

let folder: string;
let host: CloudPhone['host'];
let store: CloudPhone['store'];

/**
 * Called without faults, it ends those in force.
 */
const disturb = (...faults: CloudFault[]) => host.control('cloud_store.disturb', faults);

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-cloud-'));
  const phone = await startCloudPhone(folder);
  ({ host, store } = phone);
  expect(await hasCloudStore(phone.channels)).toBe(true);
  expect((await store.authorize()).isAvailable).toBe(true);
  await store.putImmutable('generation', 'gen_a', bytes, { twFormat: '1' });
  // Vitest runs the function returned here after the last test. The host stops first, so that it
  // no longer uses the folder when that is removed.
  return async () => {
    await host.stop();
    await rm(folder, { recursive: true, force: true });
  };
});

// The outer function does nothing but return the inner one, which Vitest runs after each test,
// failed ones too. A fault left over would otherwise spoil the next test.
beforeEach(() => () => disturb());

test('the app stores, lists, fetches and deletes, with calls that overlap', async () => {
  const ids = ['gen_b', 'gen_c', 'gen_d', 'gen_e', 'gen_f'];
  await Promise.all(ids.map((id) => store.putImmutable('generation', id, bytes)));
  // Five from this test and `gen_a` from the setup.
  expect(await store.listAll('generation')).toHaveLength(6);
  const fetched = await Promise.all(ids.map((id) => store.fetchByStableId('generation', id)));
  expect(fetched.every((each) => Buffer.from(bytes).equals(each.bytes))).toBe(true);
  await Promise.all(ids.map((id) => store.deleteByStableId('generation', id)));
  expect((await store.listAll('generation')).map(({ stableId }) => stableId)).toEqual(['gen_a']);
  // The same id with one byte less: a stored generation may not be replaced by different content.
  await expect(store.putImmutable('generation', 'gen_a', bytes.slice(1))).rejects.toMatchObject({
    kind: 'conflict',
  });
});

// Each row holds a title, the fault, the call that meets it and the fields that the app's error
// must have.
test.each<[string, CloudFault, () => Promise<unknown>, object]>([
  [
    'a code',
    { error: { code: 'throttled', message: 'busy', retryAfterMs: 9 } },
    () => store.accountStatus(),
    { kind: 'throttled', message: 'busy (throttled)', retryAfter: 9 },
  ],
  ['a hang', { hangsMs: 20 }, () => store.listAll('keyset'), { kind: 'offline' }],
  [
    'spoilt bytes',
    { spoilsBytes: true },
    () => store.fetchByStableId('generation', 'gen_a'),
    { kind: 'corrupt' },
  ],
  ['a wrong answer', { answer: null }, () => store.listAll('keyset'), { kind: 'incompleteListing' }],
])('a test can ask for %s, which meets as many calls as it says', async (_, fault, call, expected) => {
  // With `times: 1` the fault is spent on the first call, so the second one below has to succeed.
  await disturb({ ...fault, times: 1 });
  await expect(call()).rejects.toMatchObject(expected);
  await call();
});

test('a test can ask for lists that are late, and for answers that are lost', async () => {
  // The put reports `offline` although it was carried out, and the lists lag behind. That is why
  // one generation is listed at first, and two once the faults are gone.
  await disturb({ oldLists: true }, { method: 'put', lateError: { code: 'offline' } });
  await expect(store.putImmutable('generation', 'gen_late', bytes)).rejects.toMatchObject({
    kind: 'offline',
  });
  expect(await store.listAll('generation')).toHaveLength(1);
  await disturb();
  expect(await store.listAll('generation')).toHaveLength(2);
});

test('while the drive is gone, or its mount point empty, nothing is listed or written', async () => {
  // A missing folder must show up as an error. An empty list would tell the app that no backup
  // exists.
  await rm(folder, { recursive: true });
  expect(await store.accountStatus()).toMatchObject({ status: 'temporarilyUnavailable' });
  await expect(store.listAll('generation')).rejects.toMatchObject({ kind: 'offline' });
  // Now the folder exists but is empty, like a mount point without its drive. The put has to fail
  // and leave nothing in it.
  await mkdir(folder);
  await expect(store.putImmutable('generation', 'gen_b', bytes)).rejects.toMatchObject({ kind: 'offline' });
  expect(await readdir(folder)).toEqual([]);
});
