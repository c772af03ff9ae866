/*
 * Checks how the journal moves fingerprints between pending, restored and failed, and how the
 * store keeps it in a file. The tests share `begun`, which works because each change gives a new
 * journal, while the file system and the store are made anew for each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { RestoreJournal } from './restore_journal';
import { RestoreJournalStore } from './restore_journal_store';

const path = '/support/cloud_backup/state/restore_journal.json';
/**
 * `start` keeps the repeated 'a', so the total is 3 here. Restoring 'a' takes out both entries,
 * which leaves 2.
 */
const begun = RestoreJournal.start(['a', 'b', 'a'], 'gen_1', 5);

let files: FakeFileSystem;
let decoyLoaded: boolean;
let store: RestoreJournalStore;
beforeEach(() => {
  files = new FakeFileSystem();
  decoyLoaded = false;
  store = new RestoreJournalStore({
    files,
    folder: '/support/cloud_backup',
    // Asked at each call, so a test can switch the profile while it keeps the same store.
    decoyLoaded: () => decoyLoaded,
  });
});

test('each phrase stands in one place, and new ones come last', () => {
  const journal = begun.withRestored('a', 'zano_1').withFailed('b', 'why').withPhase('metadata');
  expect(journal).toMatchObject({ pending: [], total: 2, done: 2, hasProgress: true });
  expect(journal.withPendingAdded(['a', 'b'])).toBe(journal);
  // 'b' has failed and so is known. Only 'c' is added, and that takes the phase back from metadata
  // to wallets.
  expect(journal.withPendingAdded(['b', 'c'])).toMatchObject({ pending: ['c'], phase: 'wallets' });
  expect(RestoreJournal.start([], '', 5)).toMatchObject({ phase: 'metadata', hasProgress: true });
  // A failure alone is no progress: nothing is restored and the phase is still wallets.
  expect(begun.withFailed('a', 'why').hasProgress).toBe(false);
});

test('a wallet that was deleted since is due again', () => {
  const journal = begun.withRestored('a', 'zano_1').withRestored('b', 'zano_2').withPhase('metadata');
  expect(journal.withGonePending(() => true)).toBe(journal);
  // The callback says which wallets are still there. 'zano_2' is not, so its fingerprint 'b' goes
  // back to pending.
  expect(journal.withGonePending((id) => id === 'zano_1')).toMatchObject({
    pending: ['b'],
    restored: new Map([['a', 'zano_1']]),
    phase: 'wallets',
  });
});

test('it is kept on the device, and a decoy profile neither sees nor changes it', async () => {
  const journal = begun.withRestored('a', 'zano_1').withFailed('b', 'why');
  expect(await store.read()).toBeNull();
  await store.write(journal);
  expect(JSON.parse(await files.readText(path))).toEqual({
    kind: 'tw-backup-restore-journal',
    v: 1,
    journal: {
      generationId: 'gen_1',
      startedAtMs: 5,
      pending: [],
      restored: { a: 'zano_1' },
      failed: { b: 'why' },
      phase: 'wallets',
    },
  });
  // Writing and clearing now do nothing, so the first journal must turn up unchanged once the flag
  // is false again.
  decoyLoaded = true;
  await store.write(begun);
  await store.clear();
  expect(await store.read()).toBeNull();
  decoyLoaded = false;
  expect(await store.read()).toEqual(journal);
  await store.clear();
  expect(await store.read()).toBeNull();
});

test.each([
  ['an unknown phase', { phase: 'finished' }],
  ['a wallet id that is no text', { restored: { a: 1 } }],
  ['no list of what is left', { pending: null }],
])('a journal with %s counts as none', async (_, change) => {
  await files.makeFolder(path.slice(0, path.lastIndexOf('/')));
  // The envelope is valid and one field is wrong, so it is `RestoreJournal.fromJson` that refuses,
  // and the store turns its `FormatException` into null.
  const journal = { ...begun.toJson(), ...change };
  await files.writeText(path, JSON.stringify({ kind: 'tw-backup-restore-journal', v: 1, journal }));
  expect(await store.read()).toBeNull();
});
