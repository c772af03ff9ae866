/*
 * Plays accounts in awkward states against whole phones: uploads without an answer, lists that are
 * out of date, keys that were lost or replaced, histories that have parted. The phones share the
 * in-memory folder `account`, whose objects and calls the tests read and change directly. Before
 * each test `one` backs up an Ethereum and a Zano phrase, and `two` turns on its backup in the
 * same account. What counts in the end is the contacts on the phones, the objects in the account,
 * the outcomes of syncs and the phrases a fresh phone is offered.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { noteLostStore } from '../../storage/note_lost_store';
import { AccountKeyset } from '../format/account_keyset';
import { seedRecord } from '../format/testing/seed_texts';
import { SyncFailed, SyncPublished, SyncUpToDate } from './sync_outcome';
import { FolderOfPhone } from './testing/folder_of_phone';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';
import { putKeyset } from './testing/put_generation';

const ethereum = seedRecord('<ethereum>');
const zano = seedRecord('<zano>');

let account: FolderOfPhone;
let one: BackupPhone;
let two: BackupPhone;

beforeEach(async () => {
  account = new FolderOfPhone(new Set());
  one = newBackupPhone(account, 'one');
  two = newBackupPhone(account, 'two');
  await one.addWallet(ethereum);
  await one.addWallet(zano);
  await one.service.enable();
  await two.service.enable();
});

test('what arrived without an answer undoes nothing newer, also when the backups in between have gone', async () => {
  one.write('anna', 'Anna');
  one.write('ben', 'Ben');
  one.write('dora', 'Dora');
  // The upload arrives, but `one` isn't told. `two` builds on it while `one` can't know that it
  // succeeded.
  account.losesAnswer = true;
  await one.service.sync('manual');
  await two.service.sync('manual');
  two.write('anna', 'Anna B.');
  two.contacts.delete('ben');
  await two.service.sync('manual');
  // The removal makes the older backups go, so `one` no longer finds its unanswered upload in the
  // account when it syncs again.
  await two.service.removeSeedPermanently(zano.fingerprint);
  await two.service.sync('manual');
  one.write('cleo', 'Cleo');
  one.contacts.delete('dora');
  await one.service.sync('manual');
  await two.service.sync('manual');
  // `two` has changed anna and deleted ben, and `one` has deleted dora after uploading her. All
  // three changes must outlive the old contacts that `one` still holds.
  const names = { anna: 'Anna B.', cleo: 'Cleo' };
  expect([one.names, two.names]).toEqual([names, names]);
});

test('of what two parted phones have typed at once one text stays, also when the backups in between have gone', async () => {
  // `parted` takes over the objects of the account and then lives apart from it. Nothing passes
  // between the two folders except by `takeFrom`, so `one` and `away` write without seeing each
  // other.
  const parted = new FolderOfPhone(new Set());
  const away = newBackupPhone(parted, 'three');
  await parted.takeFrom(account, () => true);
  await away.service.enable();
  await account.takeFrom(parted, () => true);
  one.write('anna', 'Anna');
  account.losesAnswer = true;
  await one.service.sync('manual');
  away.write('anna', 'Anna B.');
  await away.service.sync('manual');
  // Now the account holds both texts for anna, neither written in knowledge of the other, and
  // `two` has to settle on one.
  await account.takeFrom(parted, () => true);
  await two.service.sync('manual');
  expect(two.names).toEqual({ anna: 'Anna B.' });
  await two.service.removeSeedPermanently(zano.fingerprint);
  await two.service.sync('manual');
  // `one` still has its own 'Anna' and must take the text that `two` settled on, though the
  // backups that led to it have gone.
  await one.service.sync('manual');
  await two.service.sync('manual');
  expect([one.names, two.names]).toEqual([{ anna: 'Anna B.' }, { anna: 'Anna B.' }]);
});

/** What the first phone uploads gets no answer, and arrives when the result is called. */
async function syncLate(): Promise<() => void> {
  const known = new Set(account.objects.keys());
  account.losesAnswer = true;
  await one.service.sync('manual');
  // Told apart by key alone: an object overwritten under a key that was there before would not be
  // held back.
  const late = [...account.objects].filter(([key]) => !known.has(key));
  for (const [key] of late) {
    account.objects.delete(key);
  }
  return () => {
    for (const [key, bytes] of late) {
      account.objects.set(key, bytes);
    }
  };
}

test('what arrives late without an answer undoes nothing that was typed or taken back since', async () => {
  one.write('ben', 'Ben');
  await one.service.sync('manual');
  one.write('anna', 'Zoe');
  one.write('ben', 'Benno');
  one.write('cleo', 'Cleo');
  const arrive = await syncLate();
  // The late backup holds Zoe, Benno and Cleo, and each is undone before it arrives. Compared with
  // the last answered backup only anna has changed: ben has his old text again, and cleo was never
  // in it. The late backup must not bring back Benno or Cleo all the same.
  one.write('anna', 'Anna');
  one.write('ben', 'Ben');
  one.contacts.delete('cleo');
  await one.service.sync('manual');
  arrive();
  await one.service.sync('manual');
  await two.service.sync('manual');
  const names = { anna: 'Anna', ben: 'Ben' };
  expect([one.names, two.names]).toEqual([names, names]);
});

test('contacts that a phone lost before its last backup arrived come back', async () => {
  one.write('ben', 'Ben');
  await one.service.sync('manual');
  one.write('anna', 'Anna');
  const arrive = await syncLate();
  one.contacts.clear();
  // Without this note the empty store would look as if the user had deleted every contact.
  await noteLostStore(one.preferences, 'contacts');
  // Breaks off the next sync, once, before the late backup is there. The sync after it must still
  // know that the contacts were lost and not deleted.
  vi.spyOn(one.app.contactsCollector, 'keptByWriterBuild1').mockImplementationOnce(() => {
    throw new Error('broken off');
  });
  expect(await one.service.sync('manual')).toBeInstanceOf(SyncFailed);
  arrive();
  await one.service.sync('manual');
  // ben was in the answered backup, anna only in the late one.
  expect(one.names).toEqual({ anna: 'Anna', ben: 'Ben' });
});

test('a list from before a removal brings the removed phrase back for no moment', async () => {
  const before = [...account.objects];
  await one.service.removeSeedPermanently(zano.fingerprint);
  await one.service.sync('manual');
  const now = [...account.objects];
  // Puts the account back to its state before the removal, as an outdated list would show it.
  account.objects.clear();
  for (const [key, bytes] of before) {
    account.objects.set(key, bytes);
  }
  // Only calls from here on count: neither of the next two syncs may upload anything while the old
  // state shows, also not a minute later.
  account.calls.length = 0;
  await one.service.sync('manual');
  one.clock.advance(60_000);
  await one.service.sync('periodic');
  expect(account.calls.filter((call) => call.startsWith('put'))).toEqual([]);
  account.objects.clear();
  for (const [key, bytes] of now) {
    account.objects.set(key, bytes);
  }
  one.clock.advance(120_000);
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
});

test('an account that has lost the newest backup for good gets another', async () => {
  const before = [...account.objects];
  one.write('anna', 'Anna');
  await one.service.sync('manual');
  // Unlike in the test before, the newest backup never comes back, so the waiting has to end at
  // some time.
  account.objects.clear();
  for (const [key, bytes] of before) {
    account.objects.set(key, bytes);
  }
  const outcomes: unknown[] = [];
  // Four syncs, an hour apart. Which of them publishes again is left open, but one of them has to.
  for (let hour = 0; hour < 4; hour += 1) {
    outcomes.push(await one.service.sync('periodic'));
    one.clock.advance(60 * 60_000);
  }
  expect(outcomes).toContainEqual(new SyncPublished());
  await two.service.sync('manual');
  expect(two.names).toEqual({ anna: 'Anna' });
});

test('a backup whose key the account has lost is sealed anew, for phones that have nothing but the account', async () => {
  const keys = [...account.objects.keys()].filter((key) => key.startsWith('keyset'));
  // The account still has a keyset after the loss, just not the one that its backup was sealed
  // with.
  await putKeyset(account, AccountKeyset.generate('ks_other', 1, secureRandom));
  for (const key of keys) {
    account.objects.delete(key);
  }
  await one.service.sync('periodic');
  const { offeredSeeds } = await newBackupPhone(account, 'new').service.planRestore();
  expect(offeredSeeds.map(({ coin }) => coin).sort()).toEqual(['ethereum', 'zano']);
  // The repair is done once: the next sync finds nothing left to do.
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
});

test('a key that a removal has retired seals nothing more, also when the removal broke off and is long past', async () => {
  const retired = (await one.app.keysets.read())?.keysetId ?? '';
  // Plays the removal that broke off: the keyset is marked as doomed, while the successor named
  // beside it was never put into the account.
  await one.app.states.update((state) =>
    state.copyWith({ doomed: { successorId: 'gen_gone', generations: [], keysets: [retired] } }),
  );
  await putKeyset(account, AccountKeyset.generate('ks_next', 1, secureRandom));
  const old = [...account.objects.keys()].filter((key) => key.startsWith('generation'));
  two.write('anna', 'Anna');
  await two.service.sync('manual');
  // Leaves only the generations that `two` has just published, as `old` was listed before its
  // sync.
  for (const key of old) {
    account.objects.delete(key);
  }
  one.write('ben', 'Ben');
  await one.service.sync('manual');
  expect([...account.objects.keys()]).not.toContain(`keyset ${retired}`);
  const { offeredSeeds } = await newBackupPhone(account, 'new').service.planRestore();
  expect(offeredSeeds.map(({ coin }) => coin).sort()).toEqual(['ethereum', 'zano']);
});

test('what a lost phone uploaded under a key that a removal has replaced is not lost', async () => {
  const keys = [...account.objects.keys()];
  const parted = new FolderOfPhone(new Set());
  // From here on `lost` is cut off. It uploads the Tron phrase under the keyset that the removal
  // on `one` then replaces.
  await parted.takeFrom(account, () => true);
  const lost = newBackupPhone(parted, 'lost');
  await lost.service.enable();
  await lost.addWallet(seedRecord('<tron>'));
  await lost.service.sync('manual');
  await one.service.removeSeedPermanently(zano.fingerprint);
  await account.takeFrom(parted, () => true);
  await one.service.sync('periodic');
  const { offeredSeeds } = await newBackupPhone(account, 'new').service.planRestore();
  // Tron is brought over from the old keyset. Zano is in the backups of `parted` as well, but must
  // stay removed.
  expect(offeredSeeds.map(({ coin }) => coin).sort()).toEqual(['ethereum', 'tron']);
  // `keys` dates from before the removal, and `takeFrom` has brought those objects back. None of
  // them may be left, the old keyset included.
  expect([...account.objects.keys()].filter((key) => keys.includes(key))).toEqual([]);
});

test('cleaning up after months leaves one history, and nobody publishes again because of it', async () => {
  for (const anna of ['Anna', 'Anna B.', 'Anna C.']) {
    one.write('anna', anna);
    await one.service.sync('manual');
  }
  // Moves only the clock of `two`, so that the backups of `one` lie 40 days back when `two` syncs.
  two.clock.advance(40 * 24 * 60 * 60_000);
  for (const ben of ['Ben', 'Ben B.', 'Ben C.']) {
    two.write('ben', ben);
    await two.service.sync('manual');
  }
  expect(await two.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
  expect([...account.objects.keys()].filter((key) => key.startsWith('generation'))).toHaveLength(3);
});

test('a list of backups that have gone by now begins no second history', async () => {
  // Listed before the removal. The mock below repeats these lists, while downloads still go to the
  // folder as it is now.
  const lists = { generation: await account.listAll('generation'), keyset: await account.listAll('keyset') };
  await two.service.removeSeedPermanently(zano.fingerprint);
  one.write('anna', 'Anna');
  const old = vi.spyOn(account, 'listAll').mockImplementation(async (kind) => lists[kind]);
  account.calls.length = 0;
  await one.service.sync('manual');
  // `one` has a new contact to upload, but would build on backups that are gone, so it has to hold
  // back.
  expect(account.calls.filter((call) => call.startsWith('put'))).toEqual([]);
  old.mockRestore();
  // With the true list the contact that was held back goes out.
  expect(await one.service.sync('manual')).toStrictEqual(new SyncPublished());
  await two.service.sync('manual');
  expect(two.names).toEqual({ anna: 'Anna' });
});
