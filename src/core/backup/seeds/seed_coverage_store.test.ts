/*
 * Runs the store on a fake file system and checks both its answers and the JSON it leaves behind.
 * Each test starts with a new file system and store, and fills it through `put`, which makes the
 * fingerprint `fp1:<key>` from the wallet's key unless it is given another. A second store on the
 * same files plays the restarted app, and `files.fail` plays a full disk.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { CoinType } from '../../coins/coin_type';
import { WalletRecord } from '../../registry/wallet_record';
import { SeedCoverage, type SeedCoverageState } from './seed_coverage';
import { SeedCoverageStore } from './seed_coverage_store';

const folder = '/support/cloud_backup';
const path = `${folder}/state/seed_coverage.json`;

let files: FakeFileSystem;
let store: SeedCoverageStore;
beforeEach(() => {
  files = new FakeFileSystem();
  store = new SeedCoverageStore(files, folder);
});

const wallet = (id: string, receiveAddress: string | null = null) =>
  new WalletRecord({ id, coin: CoinType.zano, displayName: id, createdAt: 1, receiveAddress });

/**
 * Null stands for a phrase that was not read: the default steps in for undefined only. A failed
 * wallet gets a reason, so that the tests can see whether the reason outlives an edit.
 */
function put(key: string, state: SeedCoverageState, fingerprint: string | null = `fp1:${key}`) {
  const reason = state === 'failed' ? 'why' : null;
  return store.put(new SeedCoverage({ key, coin: 'zano', state, fingerprint, reason, updatedAtMs: 1 }));
}

test('says the same after a restart', async () => {
  // The array is evaluated from left to right, so the folder is looked for after two reads:
  // reading alone creates nothing.
  expect([await store.all(), await store.forWallet('a'), await files.exists(folder)]).toEqual([
    [],
    null,
    false,
  ]);
  await put('b', 'failed');
  await put('a', 'captured');
  await put('c', 'notCaptured', null);
  // Both `b` and `c` leave, but `c` has no fingerprint, so only `fp1:b` is archived.
  await store.pruneTo([wallet('a')]);
  expect(JSON.parse(await files.readText(path))).toEqual({
    kind: 'tw-backup-seed-coverage',
    v: 1,
    wallets: { a: { coin: 'zano', state: 'captured', fingerprint: 'fp1:a', updatedAtMs: 1 } },
    archivedFingerprints: ['fp1:b'],
  });
  // A new store has nothing in memory and must take its answers from the file.
  const restarted = new SeedCoverageStore(files, folder);
  expect(await restarted.all()).toEqual(await store.all());
  expect(await restarted.archivedFingerprints()).toEqual(new Set(['fp1:b']));
});

test('only what is sealed becomes published', async () => {
  await put('a', 'captured');
  await put('b', 'published');
  await put('c', 'failed');
  await put('d', 'skipped');
  const all = ['fp1:a', 'fp1:b', 'fp1:c', 'fp1:d', 'fp1:elsewhere'];
  // Two, as `b` counts again although it was published before. `fp1:elsewhere` belongs to no
  // wallet here and is passed over.
  expect(await store.markPublished(all, 'gen_1', 5)).toBe(2);
  const published = { state: 'published', publishedGenerationId: 'gen_1', updatedAtMs: 5 };
  expect(await store.all()).toMatchObject([
    published,
    published,
    { state: 'failed', reason: 'why', updatedAtMs: 1 },
    { state: 'skipped', updatedAtMs: 1 },
  ]);
  expect(await store.markPublished(['fp1:c'], 'gen_2', 6)).toBe(0);

  // `c` loses its reason although the store names none in this edit: `oneShotFields` resets it on
  // a copy.
  await store.forgetEnrolment(7);
  const forgotten = { state: 'notCaptured', reason: null, publishedGenerationId: null, updatedAtMs: 7 };
  expect(await store.all()).toMatchObject(
    ['a', 'b', 'c', 'd'].map((key) => ({ ...forgotten, fingerprint: `fp1:${key}` })),
  );
});

test('a wallet that has left is archived until it comes back', async () => {
  await put('a', 'published');
  await put('b', 'published');
  await store.pruneTo([wallet('b')]);
  expect(await store.archivedFingerprints()).toEqual(new Set(['fp1:a']));
  expect(await store.forWallet('a')).toBeNull();
  // The archive goes by fingerprint, so the same phrase under a new id takes it out.
  await put('a2', 'captured', 'fp1:a');
  expect(await store.archivedFingerprints()).toEqual(new Set());
  // Unlike `pruneTo`, `remove` archives nothing.
  await store.remove('a2');
  expect(await store.archivedFingerprints()).toEqual(new Set());
});

test('backups know the wallets whose phrase was read, but for those that are left out', async () => {
  await put('a', 'captured');
  await put('b', 'skipped');
  await put('c', 'deferred', null);
  await put('d', 'failed');
  // `b` is skipped, `c` has no fingerprint and `e` has no entry. A failed wallet such as `d` stays
  // in, and the order is that of the argument, not of the store.
  const { byFingerprint, byLocalId } = await store.identityMap([
    wallet('d'),
    wallet('a', 'ZxA'),
    wallet('b'),
    wallet('c'),
    wallet('e'),
  ]);
  expect([...byLocalId.keys()]).toEqual(['d', 'a']);
  expect(byFingerprint.get('fp1:a')).toEqual({
    localId: 'a',
    fingerprint: 'fp1:a',
    coin: 'zano',
    addresses: new Set(['ZxA']),
  });
});

test('what this version cannot read is left out, and the rest stays', async () => {
  await files.makeFolder(`${folder}/state`);
  const sound = { coin: 'zano', state: 'captured', fingerprint: 'fp1:a' };
  // An unknown coin, a number in place of an object and a reason that is no text each cost the
  // whole entry. An unknown state costs only itself and becomes `notCaptured`.
  const wallets = {
    a: sound,
    b: { coin: 'dogecoin' },
    c: 5,
    d: { ...sound, reason: 5 },
    e: { ...sound, state: 'x' },
  };
  const archivedFingerprints = [5, 'fp1:x'];
  await files.writeText(
    path,
    JSON.stringify({ kind: 'tw-backup-seed-coverage', wallets, archivedFingerprints }),
  );
  expect(await store.all()).toMatchObject([
    { key: 'a', state: 'captured', updatedAtMs: 0 },
    { key: 'e', state: 'notCaptured' },
  ]);
  expect(await store.archivedFingerprints()).toEqual(new Set(['fp1:x']));
});

test('after a failed write it still says what the file says', async () => {
  await put('a', 'captured');
  // Only writing fails, so the edit gets as far as the file and must leave the copy in memory
  // alone.
  files.fail = (operation) => (operation === 'writeText' ? new Error('ENOSPC') : null);
  await expect(put('a', 'failed')).rejects.toThrow('ENOSPC');
  expect(await store.forWallet('a')).toMatchObject({ state: 'captured' });
});
