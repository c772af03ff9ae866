/*
 * Checks that a catalog snapshot deletes the old objects that were noted as doomed, and only while
 * something that replaces them is listed. Each test begins with four objects in a fake account, an
 * old and a new keyset with one generation each, and with a note that `gen_new` replaces `gen_old`
 * and `ks_old`. The tests compare what a snapshot gives with what the account still holds.
 */
import { beforeEach, expect, test } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from '../format/account_keyset';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { newAccountReader } from './testing/new_account_reader';
import { putGeneration, putKeyset } from './testing/put_generation';

const oldKeyset = AccountKeyset.generate('ks_old', 1, secureRandom);
const newKeyset = AccountKeyset.generate('ks_new', 2, secureRandom);

let account: FakeCloudAccount;
let phone: ReturnType<typeof newAccountReader>;
beforeEach(async () => {
  account = new FakeCloudAccount();
  phone = newAccountReader(account);
  await putOld();
  await putKeyset(account, newKeyset);
  await putGeneration(account, newKeyset, { id: 'gen_new', parents: ['gen_old'], lamport: 2 });
  await phone.doomed.note({ successorId: 'gen_new', generations: ['gen_old'], keysets: ['ks_old'] });
});

async function putOld(): Promise<void> {
  await putKeyset(account, oldKeyset);
  await putGeneration(account, oldKeyset, { id: 'gen_old' });
}

test('what a removal left behind goes with a later sync, and goes again when it comes back', async () => {
  // A failed deletion is only logged, and the listing is filtered by the note all the same. So the
  // snapshot gives one keyset and one generation while all four objects stay.
  account.fail = (call) => (call === 'delete' ? new Error('busy') : null);
  const { adoptedKeysets, entries } = await phone.catalog.snapshot();
  expect([adoptedKeysets, [...entries.keys()]]).toEqual([['ks_new'], ['gen_new']]);
  expect(account.objects.size).toBe(4);

  account.fail = () => null;
  // Nothing is noted again for this second reader: the note has to outlive the first one.
  phone = newAccountReader(account, phone);
  await phone.catalog.snapshot();
  expect([...account.objects.keys()]).toEqual(['keyset ks_new', 'generation gen_new']);
  // The note stays after a sweep, so the same ids are deleted again once they are back.
  await putOld();
  await phone.catalog.snapshot();
  expect(account.objects.size).toBe(2);
});

test('nothing goes while what took its place is missing', async () => {
  await account.deleteByStableId('generation', 'gen_new');
  // The last verified generation can stand in for a missing successor, but not when it is doomed
  // itself, as `gen_old` is here.
  await phone.states.update((state) => state.copyWith({ lastVerifiedGenerationId: 'gen_old' }));
  expect([...(await phone.catalog.snapshot()).entries.keys()]).toEqual(['gen_old']);
  // A later one of this device builds upon the successor.
  await putGeneration(account, newKeyset, { id: 'gen_later', parents: ['gen_new'], lamport: 3 });
  // `gen_later` is listed, verified and not doomed, so it counts as the successor although
  // `gen_new` is missing.
  await phone.states.update((state) => state.copyWith({ lastVerifiedGenerationId: 'gen_later' }));
  expect([...(await phone.catalog.snapshot()).entries.keys()]).toEqual(['gen_later']);
});

test('who only looks at what could be restored deletes nothing', async () => {
  // Both generations are counted, the doomed one too: planning a restore must not sweep.
  expect((await phone.planner.plan()).generationCount).toBe(2);
  expect(account.objects.size).toBe(4);
});
