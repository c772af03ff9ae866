/*
 * Runs the restore planner on a fake cloud account and checks the plan that comes out. Each test
 * starts with an account that holds one keyset, adds generations made with that keyset or another,
 * and then plans. The seeds are told apart by creation time and by whether they are archived.
 */
import { beforeEach, expect, test } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from '../format/account_keyset';
import { BackupPayload } from '../format/backup_payload';
import { BackupRecord } from '../format/records/backup_record';
import { RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import type { SeedRecord } from '../format/seeds/seed_record';
import { seedRecord } from '../format/testing/seed_texts';
import { FakeCloudAccount } from '../sync/testing/fake_cloud_account';
import { newAccountReader } from '../sync/testing/new_account_reader';
import { putGeneration, putKeyset } from '../sync/testing/put_generation';

const keyset = AccountKeyset.generate('ks_1', 1, secureRandom);
/**
 * The creation times run against the order of declaration: sorted, ethereum (1) comes before
 * monero (2) and zano (3).
 */
const zano = seedRecord('<zano>').copyWith({ createdAtMs: 3 });
const monero = seedRecord('<monero>').copyWith({ createdAtMs: 2, archived: true });
const ethereum = seedRecord('<ethereum>').copyWith({ createdAtMs: 1 });

let account: FakeCloudAccount;
beforeEach(async () => {
  account = new FakeCloudAccount();
  await putKeyset(account, keyset);
});

/**
 * All records get the same version, so these tests don't show which of two differing versions wins
 * a merge.
 */
const setOf = (seeds: readonly SeedRecord[]) =>
  new RecordSet(
    1,
    seeds.map((seed) => new BackupRecord(seed.fingerprint, new RecordVersion(1, 'dev'), seed.toJson())),
  );

const payloadOf = (seeds: readonly SeedRecord[], decoys: readonly SeedRecord[] = []) =>
  new BackupPayload(new Map(Object.entries({ seeds: setOf(seeds), decoy_seeds: setOf(decoys) })));

const plan = () => newAccountReader(account).planner.plan();

test('a new phone finds the wallets of all branches, the oldest first', async () => {
  await putGeneration(account, keyset, { id: 'gen_a', lamport: 2, payload: payloadOf([zano], [ethereum]) });
  // The minimum build of 9 doesn't hold up reading: the planner resolves tips with an infinite
  // writer build, so `needsNewerApp` stays null.
  await putGeneration(account, keyset, {
    id: 'gen_b',
    payload: payloadOf([monero, ethereum]),
    minWriterBuild: 9,
  });
  const found = await plan();
  expect(found).toMatchObject({ generationCount: 2, hasReadableBackup: true, needsNewerApp: null });
  expect(found.seeds).toEqual([ethereum, monero, zano]);
  // Monero is archived and the other two are active, so it is in `seeds` but not offered.
  expect(found.offeredSeeds).toEqual([ethereum, zano]);
  // Decoys come from a section of their own, so ethereum can stand in both lists.
  expect(found.decoySeeds).toEqual([ethereum]);
});

test('an account without a readable backup gives an empty plan', async () => {
  expect(await plan()).toMatchObject({ seeds: [], generationCount: 0, hasReadableBackup: false });
  // This keyset is never put into the account, so what is written with it can't be opened.
  const lost = AccountKeyset.generate('ks_lost', 1, secureRandom);
  await putGeneration(account, lost, { id: 'gen_a', payload: payloadOf([zano]) });
  const found = await plan();
  // The count covers what the account holds, readable or not, hence 1 with no seeds.
  expect(found).toMatchObject({ seeds: [], generationCount: 1, hasReadableBackup: false });
  expect(found.unreadableTips).toMatchObject([{ generationId: 'gen_a', verdict: 'missingKeyset' }]);
});
