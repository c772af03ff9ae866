/*
 * Builds a small history by hand and checks which generation `finishRemovals` deletes after a
 * removal. The fake account starts empty and serves only to record the calls, while the listing is
 * passed in directly. The newest backup joins two lines: one through the removal, the other
 * through a generation whose parent is not there.
 */
import { expect, test } from 'vitest';
import { BackupPayload } from '../format/backup_payload';
import { RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import { removedSeedsSection } from '../format/sections/removed_seeds_section';
import { seedRecord } from '../format/testing/seed_texts';
import { RemoteObjectRef } from '../transport/remote_object_ref';
import { finishRemovals } from './finish_removals';
import { GenerationDag } from './generation_dag';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { newAccountReader } from './testing/new_account_reader';
import { testHeader } from './testing/test_header';

test('a backup from after a removal stays, also when those in between have gone', async () => {
  const account = new FakeCloudAccount();
  const { doomed } = newAccountReader(account);
  const removal = testHeader('gen_removal', { lamport: 2, parents: ['gen_old'] });
  const old = testHeader('gen_old');
  // Its parent `gen_gone` is missing, so the history can't show that it builds upon the removal.
  const later = testHeader('gen_later', { lamport: 5, parents: ['gen_gone'] });
  const header = testHeader('gen_newest', { lamport: 6, parents: ['gen_later', 'gen_removal'] });
  const { fingerprint } = seedRecord('<ethereum>');
  // The mark carries the lamport 2 and the device of `gen_removal`; by this pair the removal is
  // found in the history.
  const marks = removedSeedsSection.adding(
    new RecordSet(1),
    fingerprint,
    new RecordVersion(2, removal.devicePseudonym),
    1,
  );
  const generations = [old, removal, later, header].map(
    ({ generationId: stableId }) =>
      new RemoteObjectRef({
        kind: 'generation',
        stableId,
        sizeBytes: 1,
        digest: null,
        serverModifiedAtMs: null,
      }),
  );
  // The newest backup and the branch `gen_later` share this payload, so the branch itself shows
  // that it knows of the removal. Without having been read, it would be judged by its ancestors
  // and deleted.
  const payload = new BackupPayload(new Map([[removedSeedsSection.name, marks]]));
  await finishRemovals(
    { doomed },
    {
      header,
      payload,
      branches: [{ header: later, payload }],
      dag: new GenerationDag([old, removal, later]),
      generations,
    },
  );
  // `gen_old` lies before the removal and was not read as a branch, so it goes. `gen_removal` is
  // the removal itself, and `gen_newest` is not among those replaced.
  expect(account.calls).toEqual(['delete gen_old']);
});
