/*
 * Checks that the baseline tells unchanged, changed, deleted and unknown records apart, and still
 * does so once it has gone through its file. Each test starts with an empty fake disk and a new
 * store. A second store on the same disk plays the restart: it has nothing in memory, so its
 * answers come from the file.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { jsonDouble } from '../format/json/json_numbers';
import { BackupRecord } from '../format/records/backup_record';
import { RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import { SyncBaseline } from './sync_baseline';
import { SyncBaselineStore } from './sync_baseline_store';

const folder = '/support/cloud_backup';
const path = `${folder}/state/sync_baseline.json`;
const version = new RecordVersion(1, 'dev');
const contacts = new RecordSet(1, [
  new BackupRecord('zoe', version, { name: 'Zoe', limit: jsonDouble(20) }),
  new BackupRecord('old', version, null),
]);

let files: FakeFileSystem;
let store: SyncBaselineStore;
beforeEach(async () => {
  files = new FakeFileSystem();
  store = new SyncBaselineStore(files, folder);
});

async function applied(): Promise<SyncBaseline> {
  const digests = await SyncBaseline.digestsOf(contacts);
  return new SyncBaseline({
    generationId: 'gen_1',
    sections: new Map([
      ['contacts', digests],
      ['tx_notes', digests],
    ]),
  });
}

test('knows what was changed and what was deleted here, also after a restart', async () => {
  await store.write(await applied());
  const baseline = await new SyncBaselineStore(files, folder).read();
  expect(baseline).toEqual(await applied());
  const asked = [
    ['zoe', { limit: jsonDouble(20), name: 'Zoe' }],
    ['zoe', { limit: 20, name: 'Zoe' }],
    ['zoe', null],
    ['old', null],
    ['new', null],
  ] as const;
  // In order: the same data with its members swapped still matches, as the digest is taken over
  // canonical JSON; a plain 20 is not the double 20; zoe is gone here though the baseline has her;
  // old was already a tombstone; new is unknown, and an unknown record never counts as unchanged.
  expect(asked.map(([id, data]) => baseline.heldUnchanged('contacts', id, data))).toEqual([
    true,
    false,
    false,
    true,
    false,
  ]);
});

test('after a loss nothing counts as deleted here', async () => {
  const held = (baseline: SyncBaseline, section: string) => baseline.heldUnchanged(section, 'old', null);
  await store.write(await applied());
  await store.forgetSections(new Set(['contacts', 'unknown']));
  const restarted = await new SyncBaselineStore(files, folder).read();
  expect([held(restarted, 'contacts'), held(restarted, 'tx_notes')]).toEqual([false, true]);

  await files.writeText(path, '{"kind":"tw-backup-sync-baseline","baseline":{"gener');
  // Needs a new store: the first one still has its baseline in memory and would not notice the
  // cut-off file.
  expect(held(await new SyncBaselineStore(files, folder).read(), 'tx_notes')).toBe(false);
  await store.clear();
  expect([await store.read(), await files.exists(path)]).toEqual([SyncBaseline.empty, false]);
});

test('a baseline that also lists refused records says only what changed', async () => {
  const { listsOnlyApplied, ...older } = (await applied()).toJson();
  // With the member left out, `fromJson` takes `listsOnlyApplied` as false. The digests still
  // match, but a missing record may be one this device refused, so it can't count as deleted here.
  const baseline = SyncBaseline.fromJson(older);
  expect(listsOnlyApplied).toBe(true);
  expect([
    baseline.sawUnchanged('contacts', 'old', null),
    baseline.heldUnchanged('contacts', 'old', null),
  ]).toEqual([true, false]);
});
