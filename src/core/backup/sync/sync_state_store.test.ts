/*
 * Checks that the sync state survives restarts, simultaneous changes, a switch-off and damage to
 * its file. Stores made by `newStore` share one fake disk and one list of pseudonyms, so a later
 * store shows what was really saved. The state lies in two files, and `path` is the one that is
 * read first; the tests harm or write that one alone.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { CloudBackupSyncState, neverVerified, withoutTrouble } from './cloud_backup_sync_state';
import { newDevicePseudonym } from './new_device_pseudonym';
import { SyncStateStore } from './sync_state_store';

const folder = '/support/cloud_backup';
const path = `${folder}/state/sync_state.json`;

const full = new CloudBackupSyncState({
  devicePseudonym: 'dev_1',
  enabled: true,
  provider: 'drive',
  accountKey: 'key',
  writerBuild: 2,
  lastVerifiedGenerationId: 'gen_1',
  lastVerifiedLamport: 4,
  lastVerifiedAtMs: 5,
  lastRemoteCheckAtMs: 6,
  lastAttemptAtMs: 7,
  lastErrorKind: 'quota',
  lastErrorText: 'full',
  consecutiveFailures: 1,
  nextRetryAtMs: 8,
  pauseReason: 'quota',
  pauseDetail: 'full',
  dirty: true,
  dirtyReasons: ['seed'],
  sectionDigests: new Map([['contacts', 'aa']]),
  remoteGenerationCount: 3,
  readmit: ['fp1:a'],
  doomed: { successorId: 'gen_1', generations: ['gen_0'], keysets: ['ks_0'] },
});

let files: FakeFileSystem;
let pseudonyms: string[];
beforeEach(() => {
  files = new FakeFileSystem();
  pseudonyms = ['dev_1', 'dev_2'];
});

/**
 * A store takes a pseudonym only when it finds no readable state. If a saved state got lost, the
 * next store would therefore call itself dev_2, and the comparisons with dev_1 would fail.
 */
const newStore = () => new SyncStateStore(files, folder, () => pseudonyms.shift() ?? '');

test('says the same after a restart', async () => {
  const store = newStore();
  expect(await store.read()).toEqual(new CloudBackupSyncState({ devicePseudonym: 'dev_1' }));
  // Reading alone writes nothing: the new pseudonym stays in memory until the first update.
  expect(await files.exists(path)).toBe(false);
  await store.update(() => full);
  expect(await newStore().read()).toEqual(full);
  expect(JSON.parse(await files.readText(path)).state).toMatchObject({
    sectionDigests: { contacts: 'aa' },
    readmit: ['fp1:a'],
  });
  await store.update((state) => state.copyWith({ ...withoutTrouble, ...neverVerified, readmit: [] }));
  // The exact text pins the order of the members and what is left out: those that are null, and
  // the emptied `readmit`. A zero such as `consecutiveFailures` is still written.
  expect(await files.readText(path)).toBe(
    '{"kind":"tw-backup-sync-state","v":1,"state":{"devicePseudonym":"dev_1","enabled":true,"provider":"drive",' +
      '"accountKey":"key","writerBuild":2,"lastVerifiedLamport":4,"lastRemoteCheckAtMs":6,"lastAttemptAtMs":7,"consecutiveFailures":0,' +
      '"dirty":true,"dirtyReasons":["seed"],"sectionDigests":{"contacts":"aa"},"remoteGenerationCount":3,' +
      '"doomed":{"successorId":"gen_1","generations":["gen_0"],"keysets":["ks_0"]}}}',
  );
});

test('changes made at once are all kept, and a failed one holds up none', async () => {
  const store = newStore();
  const note = (reason: string) =>
    store.update((state) => state.copyWith({ dirtyReasons: [...state.dirtyReasons, reason] }));
  const failed = store.update(() => {
    throw new Error('no');
  });
  // Both notes append to the list they are given. If b were handed the state from before a was
  // saved, only b would remain. The update that throws comes first in the queue, and the others
  // must still get their turn.
  await Promise.all([store.read(), note('a'), expect(failed).rejects.toThrow('no'), note('b')]);
  expect(await newStore().read()).toMatchObject({ devicePseudonym: 'dev_1', dirtyReasons: ['a', 'b'] });
});

test('switched off, it remembers itself, the account with its history, and what must still leave it', async () => {
  const store = newStore();
  await store.update(() => full);
  await store.reset();
  const { accountKey, devicePseudonym, doomed, lastVerifiedLamport } = full;
  // All members not named here are back at their defaults, so the expected state is built from
  // these four alone.
  expect(await newStore().read()).toEqual(
    new CloudBackupSyncState({ accountKey, devicePseudonym, doomed, lastVerifiedLamport }),
  );
});

test.each([
  ['lost', () => files.delete(path)],
  ['damaged', () => files.writeText(path, '{"kind":"tw-backup-sync-state","state":{"devicePse')],
])('a backup whose file is %s goes on', async (_, harm) => {
  await newStore().update(() => full);
  await harm();
  // The second file still holds the full state, so the store falls back on it and the backup stays
  // on.
  expect(await newStore().read()).toEqual(full);
});

// Here no second file exists to fall back on. The first two contents are refused as a whole, so a
// new pseudonym, dev_1, is taken. The third is read: it keeps its own dev_0, while the members of
// a wrong kind fall back to their defaults, and the text 'true' does not switch the backup on.
test.each([
  ['a damaged file', () => 'dev_1', '{"kind":"tw-backup-sync-state","state":{"devicePse'],
  ['a wrong type', () => 'dev_1', { ...full.toJson(), lastAttemptAtMs: 'yesterday' }],
  [
    'strange members',
    () => 'dev_0',
    { devicePseudonym: 'dev_0', enabled: 'true', readmit: 5, pauseReason: 'x' },
  ],
])('%s reads as a backup that is off', async (_, name, content) => {
  await files.makeFolder(`${folder}/state`);
  const state =
    typeof content === 'string' ? content : JSON.stringify({ kind: 'tw-backup-sync-state', state: content });
  await files.writeText(path, state);
  expect(await newStore().read()).toEqual(new CloudBackupSyncState({ devicePseudonym: name() }));
});

test('a device has a name that says nothing', () => {
  expect(newDevicePseudonym()).toMatch(/^dev_[\w-]{16}$/);
});
