/*
 * Runs the catalog's snapshot against a fake cloud account and looks at what it returns and which
 * objects it fetched. The account records its calls, and a test can make single calls fail through
 * its fail hook. A reader made from an earlier one keeps what that one had stored, which is how a
 * later sync of the same device is played. Most checks turn on this: what was read once must not
 * be fetched again, and one bad object must not spoil the rest.
 */
import { beforeEach, expect, test } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from '../format/account_keyset';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import { utf8Bytes } from '../format/utf8_bytes';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { newAccountReader } from './testing/new_account_reader';
import { putGeneration, putKeyset } from './testing/put_generation';

const keyset = AccountKeyset.generate('ks_1', 1, secureRandom);

let account: FakeCloudAccount;
let phone: ReturnType<typeof newAccountReader>;
beforeEach(() => {
  account = new FakeCloudAccount();
  phone = newAccountReader(account);
});

/**
 * Each recorded fetch begins with "fetch" and a separator, six characters, so what is left is the
 * id.
 */
const fetched = () => account.calls.filter((call) => call.startsWith('fetch')).map((call) => call.slice(6));
/**
 * The detail goes before the verdict, so a damaged generation shows its reason and a sound one
 * shows "decoded".
 */
const verdicts = async () =>
  Object.fromEntries(
    [...(await phone.catalog.snapshot()).entries].map(([id, { detail, verdict }]) => [id, detail ?? verdict]),
  );

test('a new phone takes over the keysets and reads every generation once', async () => {
  await putKeyset(account, keyset);
  await putGeneration(account, keyset, { id: 'gen_1', lamport: 4 });
  await putGeneration(account, keyset, { id: 'gen_2', lamport: 7, parents: ['gen_1'] });
  const progress: (readonly number[])[] = [];
  const snapshot = await phone.catalog.snapshot({
    onProgress: (done, total) => progress.push([done, total]),
  });
  expect(progress).toEqual([
    [0, 2],
    [1, 2],
    [2, 2],
  ]);
  expect(snapshot).toMatchObject({ adoptedKeysets: ['ks_1'], unreadableKeysets: [], isEmpty: false });
  expect(snapshot.keysets.map((held) => held.toStorageJson())).toEqual([keyset.toStorageJson()]);
  expect(snapshot.dag.tips.map(({ generationId }) => generationId)).toEqual(['gen_2']);
  expect(snapshot.dag.nextLamport).toBe(8);
  // Only the bytes of the tip are handed on. gen_1 has a successor, so its bytes are not kept in
  // the snapshot.
  expect([...snapshot.downloadedBytes.keys()]).toEqual(['gen_2']);

  account.calls.length = 0;
  // The second reader takes over the first one's stores. Index and keyset are known already, so
  // the same verdicts come without a single fetch.
  phone = newAccountReader(account, phone);
  expect(await verdicts()).toEqual({ gen_1: 'decoded', gen_2: 'decoded' });
  expect(fetched()).toEqual([]);

  await account.deleteByStableId('generation', 'gen_1');
  // gen_2 stays a tip although its parent is gone from the account.
  expect(`${await phone.catalog.snapshot()}`).toBe('RemoteSnapshot(1 generations, 1 keysets, 1 tips)');
});

test('what is damaged, foreign or not whole yet keeps nobody from the rest', async () => {
  await putGeneration(account, keyset, { id: 'gen_1' });
  // The same sound bytes serve twice below: cut to 900 they fail as damaged, and whole under
  // another name they fail because the id in the header differs from the stored one.
  const sound = account.objects.get('generation gen_1') ?? new Uint8Array();
  for (const [name, bytes] of [
    ['generation gen_photo', new Uint8Array([0xff, 0xd8, 0xff])],
    ['generation gen_cut', sound.slice(0, 900)],
    ['generation gen_other_name', sound],
    ['keyset ks_rubbish', utf8Bytes('{"kind":"tw-backup-keyset","rootKey":"c2VjcmV0"}')],
    ['keyset ks_text', utf8Bytes('secret')],
    ['keyset ks_other', canonicalJsonBytes(keyset.toStorageJson())],
    ['keyset ks_late', new Uint8Array()],
  ] as const) {
    account.objects.set(name, bytes);
  }
  await putKeyset(account, keyset);
  // The listing names ks_late but its fetch finds nothing, as with an upload that is still under
  // way. It has to end up among the unreadable ones and not make the snapshot throw.
  account.fail = (call, id) =>
    call === 'fetch' && id === 'ks_late' ? new CloudStoreException('notFound', 'not whole yet') : null;
  const snapshot = await phone.catalog.snapshot();
  expect(snapshot.adoptedKeysets).toEqual(['ks_1']);
  expect(snapshot.unreadableKeysets).toEqual(['ks_rubbish', 'ks_text', 'ks_other', 'ks_late']);
  expect(await verdicts()).toEqual({
    gen_1: 'decoded',
    gen_photo: expect.any(String),
    gen_cut: expect.any(String),
    gen_other_name: 'header id does not match the stored id',
  });
  expect([...snapshot.entries.values()].map(({ verdict }) => verdict)).toEqual([
    'decoded',
    'corrupt',
    'corrupt',
    'corrupt',
  ]);
  // It is found as soon as it is there.
  account.fail = () => null;
  const late = AccountKeyset.generate('ks_late', 2, secureRandom);
  account.objects.set('keyset ks_late', canonicalJsonBytes(late.toStorageJson()));
  // ks_1 is missing here because it was adopted by the first snapshot. Only what is new to the
  // device is named.
  expect((await phone.catalog.snapshot()).adoptedKeysets).toEqual(['ks_late']);
});

test('wrong bytes are fetched again twice, and gone ones forgotten', async () => {
  await putGeneration(account, keyset, { id: 'gen_1' });
  await putGeneration(account, keyset, { id: 'gen_2' });
  await putGeneration(account, keyset, { id: 'gen_3' });
  // gen_1 stands for bytes that fail their check, gen_2 for an object that is listed but can't be
  // found. The first leaves an entry with its attempts counted, the second leaves none at all.
  account.fail = (call, id) => {
    const kind = id === 'gen_1' ? 'corrupt' : id === 'gen_2' ? 'notFound' : null;
    return call === 'fetch' && kind ? new CloudStoreException(kind, 'no') : null;
  };
  const seen: object[] = [];
  for (let sync = 0; sync < 4; sync++) {
    // A new reader for each round shows that the count of attempts is stored and not just held in
    // memory.
    phone = newAccountReader(account, phone);
    seen.push(await verdicts());
  }
  expect(seen).toEqual([
    { gen_1: 'download did not match its digest (attempt 1)', gen_3: 'decoded' },
    { gen_1: 'download did not match its digest (attempt 2)', gen_3: 'decoded' },
    { gen_1: 'stored bytes do not match their digest (3 downloads)', gen_3: 'decoded' },
    { gen_1: 'stored bytes do not match their digest (3 downloads)', gen_3: 'decoded' },
  ]);
  // Four syncs make three fetches: after the third the verdict is final, and the fourth takes it
  // from the index.
  expect(fetched().filter((id) => id === 'gen_1')).toHaveLength(3);
});

test('a lost connection ends the reading, and what was read stays', async () => {
  const ids = Array.from({ length: 12 }, (_, i) => `gen_${i}`);
  for (const id of ids) {
    await putGeneration(account, keyset, { id });
  }
  let underWay = 0;
  let most = 0;
  // The method is taken off the account to be wrapped, so it needs apply to get its "this" back.
  // The wait on a timer keeps each fetch open long enough for others to begin; without it the
  // highest number under way would say nothing.
  const { fetchByStableId } = account;
  account.fetchByStableId = async (...object) => {
    underWay += 1;
    most = Math.max(most, underWay);
    await new Promise((resolve) => setTimeout(resolve));
    underWay -= 1;
    return fetchByStableId.apply(account, object);
  };
  account.fail = (call, id) =>
    call === 'fetch' && id === 'gen_5' ? new CloudStoreException('offline', 'gone') : null;
  await expect(phone.catalog.snapshot()).rejects.toThrow('gone');
  // Twelve generations are wanted, but no more than four fetches run at once.
  expect(most).toBe(4);
  const first = new Set(fetched());
  expect(first.size).toBeLessThan(ids.length);

  account.fail = () => null;
  account.calls.length = 0;
  await phone.catalog.snapshot();
  // The second reading fetches gen_5, which had failed, and the ids that were never asked for. The
  // others that were begun before the failure had made it into the index.
  expect(new Set(fetched())).toEqual(new Set([...ids.filter((id) => !first.has(id)), 'gen_5']));
});

test('without digests in the listing everything is read each time', async () => {
  account.listsDigests = false;
  await putGeneration(account, keyset, { id: 'gen_1' });
  const first = await phone.catalog.snapshot();
  await phone.catalog.snapshot();
  // With no digest in the listing nothing proves that an indexed entry still matches the stored
  // object, so the second snapshot downloads it again.
  expect(fetched()).toEqual(['gen_1', 'gen_1']);
  // The entry has a digest all the same, though the listing gave none.
  expect(first.entries.get('gen_1')?.digest).toMatch(/^[0-9a-f]{64}$/);
});
