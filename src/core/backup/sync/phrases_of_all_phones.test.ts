/*
 * Checks which phrases and contact names outlive deletions, damage and late arrivals when phones
 * share one account. Before each test phone one has the ethereum wallet and its backup on, while
 * phone two has neither until a test gives it them. The tests put handmade generations into the
 * account, take objects away and put them back, or let calls fail. Most then ask through
 * restorable() what a fresh phone could bring back, which shows the content of the account and not
 * the memory of a phone.
 */
import { beforeEach, expect, test } from 'vitest';
import { FormatException } from '#/toolkit/format_exception';
import { secureRandom } from '../../crypto/secure_random';
import { noteLostStore } from '../../storage/note_lost_store';
import { AccountKeyset } from '../format/account_keyset';
import { BackupPayload } from '../format/backup_payload';
import { RecordSet } from '../format/records/record_set';
import { RecordVersion } from '../format/records/record_version';
import { seedsSection } from '../format/sections/seeds_section';
import type { SeedRecord } from '../format/seeds/seed_record';
import { seedRecord } from '../format/testing/seed_texts';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { SyncPaused, SyncPublished, SyncUpToDate } from './sync_outcome';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';
import { putGeneration, putKeyset } from './testing/put_generation';

const ethereum = seedRecord('<ethereum>');
const zano = seedRecord('<zano>');
/**
 * The phones do not have this keyset. What is sealed under it stays unreadable to them until a
 * test puts the keyset into the account.
 */
const late = AccountKeyset.generate('ks_late', 1, secureRandom);

let account: FakeCloudAccount;
let one: BackupPhone;
let two: BackupPhone;

beforeEach(async () => {
  account = new FakeCloudAccount();
  one = newBackupPhone(account, 'one');
  two = newBackupPhone(account, 'two');
  await one.addWallet(ethereum);
  await one.service.enable();
});

/**
 * Gives a payload with nothing but the seeds section, written in the name of a device that is
 * neither phone one nor two.
 */
function backupOf(...seeds: SeedRecord[]): BackupPayload {
  const set = seedsSection.advance(new RecordSet(1), seeds, new RecordVersion(1, 'dev_other'));
  return new BackupPayload(new Map([[seedsSection.name, set]]));
}

/** What a new phone would bring back. */
async function restorable(): Promise<string[]> {
  // Builds a new phone on each call and only plans the restore. Archived phrases are left out, so
  // an empty list can also mean that the phrases are still there but archived.
  const { seeds } = await newBackupPhone(account, 'new').service.planRestore();
  return seeds.flatMap(({ archived, coin }) => (archived ? [] : coin)).sort();
}

async function currentKeyset(): Promise<AccountKeyset> {
  const keyset = await one.app.keysets.read();
  if (!keyset) {
    throw new Error('The backup is off.');
  }
  return keyset;
}

test('a wallet that was deleted on one phone comes back in a restore while another phone has it', async () => {
  await two.addWallet(ethereum);
  await two.service.enable();
  await one.service.sync('periodic');
  await one.app.registry.remove('ethereum_1');
  await one.service.sync('periodic');
  expect(await restorable()).toEqual([]);
  // Phone two still has the wallet, so its syncs must bring the phrase back. The result is looked
  // at only after the second one.
  await two.service.sync('periodic');
  await two.service.sync('periodic');
  expect(await restorable()).toEqual(['ethereum']);

  // Phone one publishes again without having the wallet. That must not count as a second deletion,
  // or the two phones would undo each other's work without end.
  one.write('anna', 'Anna');
  await one.service.sync('periodic');
  expect(await restorable()).toEqual(['ethereum']);
  await two.service.sync('periodic');
  expect(await two.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
});

test('a phone that has lost the list of its wallets does not call them deleted', async () => {
  await noteLostStore(one.preferences, 'preferences');
  // The list vanishes without registry.remove, unlike in the test above. The restart makes the
  // phone read its now empty store, and the noted loss is what tells this from a deletion.
  await one.preferences.remove('wallet_registry_v1');
  one.restart();
  await one.service.sync('periodic');
  expect([one.app.registry.all, await restorable()]).toEqual([[], ['ethereum']]);
  // Gives the phone something new to publish, so that the phrase must also outlive a generation
  // written by a phone without wallets.
  one.write('anna', 'Anna');
  await one.service.sync('periodic');
  expect(await restorable()).toEqual(['ethereum']);
});

test('the name that a new wallet gets before its first backup is the one in the backup', async () => {
  await one.addWallet(zano);
  // The phrase is captured under the first name and renamed afterwards. The backup must therefore
  // take the name as it is when it publishes.
  await one.app.capture.captureWallet('zano_1');
  await one.app.registry.rename('zano_1', 'Holidays');
  await one.service.sync('periodic');
  expect((await one.service.planRestore()).seeds.map(({ displayName }) => displayName)).toContain('Holidays');
});

test('a phrase that the newest backup lacks is read again', async () => {
  // Cuts the id out of the object key: 'generation gen_late' would give 'gen_late'.
  const [known = ''] = [...account.objects.keys()].flatMap((key) => key.match(/gen_.*/) ?? []);
  // A child of the existing generation with no phrase in it. As it follows that one, the phone
  // cannot rely on having published the phrase before.
  await putGeneration(account, await currentKeyset(), { id: 'gen_empty', parents: [known], lamport: 9 });
  await one.service.sync('periodic');
  expect([await restorable(), await one.service.sync('manual')]).toStrictEqual([
    ['ethereum'],
    new SyncUpToDate(),
  ]);
});

test('who takes a wallet out of the backup deletes nothing of others that he could not read yet', async () => {
  // Phone one cannot open this generation while it removes the ethereum phrase. Only the next
  // sync, with the keyset in the account, can read it: the removal must then still hold for
  // ethereum but leave zano alone.
  await putGeneration(account, late, { id: 'gen_late', payload: backupOf(ethereum, zano) });
  await one.service.removeSeedPermanently(ethereum.fingerprint);
  await putKeyset(account, late);
  await one.service.sync('manual');
  expect(await restorable()).toEqual(['zano']);
  expect([...account.objects.keys()]).not.toContain('generation gen_late');
});

test.each([
  ['is read back', false],
  ['gets no answer', true],
])(
  'a removed phrase does not stay in what a parted phone uploads long after, if the merge %s',
  async (_, fails) => {
    await one.service.removeSeedPermanently(ethereum.fingerprint);
    // Remembers the generations that exist right after the removal. They are deleted after the
    // next sync, so the removal must be known from something else than these.
    const removal = [...account.objects.keys()].filter((key) => key.startsWith('generation'));
    await one.service.sync('manual');
    // It has become old itself.
    for (const key of removal) {
      account.objects.delete(key);
    }
    const payload = backupOf(ethereum, zano);
    await putGeneration(account, await currentKeyset(), { id: 'gen_old', payload });
    // The two generations form a branch that knows nothing of the removal and still holds the
    // phrase. The high lamport of 50 makes it look newer than the removal.
    await putGeneration(account, await currentKeyset(), {
      id: 'gen_newer',
      parents: ['gen_old'],
      lamport: 50,
      payload,
    });
    let isUploaded = false;
    // Stays true from the first put on, so in the second case the upload goes through but each
    // later fetch fails. In the first case nothing fails at all.
    account.fail = (call) => {
      isUploaded ||= call === 'put';
      return fails && isUploaded && call === 'fetch' ? new CloudStoreException('offline', 'no answer') : null;
    };
    await one.service.sync('manual');
    account.fail = () => null;
    // Has to finish what the sync before may have left half done: the phrase is gone from the
    // restore, and so are both generations that held it.
    await one.service.sync('manual');
    expect(await restorable()).toEqual(['zano']);
    const left = [...account.objects.keys()];
    expect(left.filter((key) => /gen_(old|newer)/.test(key))).toEqual([]);
  },
);

test('a damaged store keeps no phrase out of the backup, and what was in it is deleted nowhere', async () => {
  one.write('anna', 'Anna');
  await one.service.sync('manual');
  await two.service.enable();
  // From here on phone one cannot read its contacts, though its wallets are still readable.
  one.app.contactsCollector.onRead = () => {
    throw new FormatException('not a JSON list');
  };
  await one.addWallet(zano);
  expect(await one.service.sync('manual')).toStrictEqual(new SyncPublished());
  // The contacts still cannot be read, but that alone must not make each sync publish again.
  expect(await one.service.sync('manual')).toStrictEqual(new SyncUpToDate());
  // Phone two keeps Anna: contacts that cannot be read are not contacts that were deleted.
  await two.service.sync('manual');
  expect([await restorable(), two.names]).toEqual([['ethereum', 'zano'], { anna: 'Anna' }]);
});

test('what a phone has not changed gives way to what it could not read yet', async () => {
  one.write('anna', 'Anna');
  await one.service.sync('manual');
  await two.service.enable();
  two.write('anna', 'Anna B.');
  await two.service.sync('manual');
  const backups = [...account.objects].filter(([key]) => key.startsWith('generation'));
  for (const [key] of backups) {
    account.objects.delete(key);
  }
  // Now the account lists just this one generation, which phone one cannot open. 'Anna B.' is out
  // of its sight while it syncs.
  await putGeneration(account, late, { id: 'gen_late', lamport: 50 });
  await one.service.sync('manual');
  for (const [key, bytes] of backups) {
    account.objects.set(key, bytes);
  }
  // With the backups back, the 'Anna' that phone one never changed must not beat 'Anna B.', even
  // though phone one synced in between.
  await one.service.sync('manual');
  await two.service.sync('manual');
  expect([one.names, two.names]).toEqual([{ anna: 'Anna B.' }, { anna: 'Anna B.' }]);
});

test('deletions that arrive before what took their place end no backup; one that was begun anew waits', async () => {
  await two.addWallet(zano);
  await two.service.enable();
  await one.service.sync('manual');
  await two.service.removeSeedPermanently(ethereum.fingerprint);
  // Keeps all objects, not only the generations, so that the account can later be put back as
  // phone two left it.
  const newer = [...account.objects];
  account.objects.clear();
  expect(await one.service.sync('periodic')).toMatchObject({ pauseReason: 'remoteDeleted' });
  expect(await one.service.sync('periodic')).toBeInstanceOf(SyncPaused);
  for (const [key, bytes] of newer) {
    account.objects.set(key, bytes);
  }
  // The pause ends by itself once the objects are there again; nobody had to switch the backup on
  // anew.
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncPublished());

  await two.service.eraseRemote();
  expect(await one.service.sync('periodic')).toMatchObject({ pauseReason: 'remoteDeleted' });
  // This backup was begun anew after an erasure. Phone one stays paused and does not join it in a
  // periodic sync.
  await two.service.enable();
  expect(await one.service.sync('periodic')).toBeInstanceOf(SyncPaused);
});
