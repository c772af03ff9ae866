/*
 * Plays whole backup services against each other: phones with address books and wallets of their
 * own share one fake cloud account. Each test starts with phone one having published its ethereum
 * wallet and the contact anna, while phone two hasn't been enabled yet. Syncs are called by hand,
 * so the order of the steps in a test is the order in which the phones learn of each other.
 * Trouble comes from `account.fail`, which gets the call and the id and answers with an error or
 * null, from `account.hang`, and from hooks on the collectors.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ValueNotifier } from '#/toolkit/change_notifier';
import { secureRandom } from '../../crypto/secure_random';
import { noteLostStore } from '../../storage/note_lost_store';
import { AccountKeyset } from '../format/account_keyset';
import { assetOrderSection } from '../format/sections/wallet_setting_sections';
import type { SeedRecord } from '../format/seeds/seed_record';
import { seedRecord } from '../format/testing/seed_texts';
import { WalletAlreadyHere, WalletRecreationBlocked } from '../restore/wallet_recreation';
import { SeedOutbox } from '../seeds/seed_outbox';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { ProfileGuardedBackupStore } from '../transport/profile_guarded_backup_store';
import { SyncFailed, SyncPaused, SyncPublished, SyncSuspended, SyncUpToDate } from './sync_outcome';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { MemoryCollector } from './testing/memory_collector';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';
import { putGeneration, putKeyset } from './testing/put_generation';

const ethereum = seedRecord('<ethereum>');
const zano = seedRecord('<zano>');

let account: FakeCloudAccount;
let one: BackupPhone;
let two: BackupPhone;

beforeEach(async () => {
  account = new FakeCloudAccount();
  one = newBackupPhone(account, 'one');
  two = newBackupPhone(account, 'two');
  await one.addWallet(ethereum);
  one.write('anna', 'Anna');
  expect((await one.service.enable()).outcome).toStrictEqual(new SyncPublished());
});

/**
 * Its text 'gone' is what the test of the broken removal expects to be thrown.
 */
const offline = new CloudStoreException('offline', 'gone');

/**
 * Keys have the form "generation <id>" or "keyset <id>", so the prefix tells them apart.
 */
function generations(): string[] {
  return [...account.objects.keys()].filter((key) => key.startsWith('generation'));
}

/** The wallets in the newest backup. */
async function backedUp(phone = one): Promise<string[]> {
  // Not a mere look: `verify` may take over a new key or publish a mended backup, so where it
  // stands in a test matters. Sorted, because the order of the wallets is no part of what is
  // tested.
  return (await phone.service.verify()).wallets.map(({ coinName }) => coinName).sort();
}

async function stateOf(phone: BackupPhone, walletId = 'ethereum_1') {
  return (await phone.app.coverage.forWallet(walletId))?.state;
}

test('a second phone has what the first one has, and both see what the other changes', async () => {
  await two.addWallet(zano);
  // Enabling already merges: anna is here before phone two has run any sync of its own.
  await two.service.enable();
  expect(two.names).toEqual({ anna: 'Anna' });
  two.write('anna', 'Anna B.');
  expect(await two.service.sync('periodic')).toStrictEqual(new SyncPublished());
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncPublished());
  expect(one.names).toEqual({ anna: 'Anna B.' });
  // No call reports the deletion. It has to be found by comparing the address book with what was
  // last agreed on.
  one.contacts.delete('anna');
  await one.service.sync('periodic');
  await two.service.sync('periodic');
  expect(two.names).toEqual({});
  // Both have to come to rest. If taking over a change always counted as news, the phones would
  // answer each other's backups without end.
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
  expect(await two.service.sync('manual')).toStrictEqual(new SyncUpToDate());
  expect(await backedUp()).toEqual(['ethereum', 'zano']);
  expect((await one.service.status()).covers('ethereum_1')).toBe(true);
});

test('a phone that has the wallet already reads its phrase no second time', async () => {
  // The same phrase under another local id, so the match can't rest on the id of the wallet.
  await two.addWallet(ethereum, 'ethereum_7');
  await two.service.enable();
  expect([two.read, await stateOf(two, 'ethereum_7')]).toEqual([[], 'published']);
});

test('what is typed during a sync stays, and the next one publishes it', async () => {
  one.write('ben', 'Ben');
  one.write('cleo', 'Cleo');
  await one.app.registry.rename('ethereum_1', 'Rent');
  // Changes the contacts in the middle of a sync, once: the hook takes itself away before it
  // writes. It covers an edit, a new record and a deletion, while cleo stays untouched.
  one.app.contactsCollector.onRead = () => {
    one.app.contactsCollector.onRead = () => {};
    one.write('anna', 'Anna B.');
    one.write('dora', 'Dora');
    one.contacts.delete('ben');
  };
  account.fail = (call) => {
    // By the time of the upload the old name is already in the generation, so this rename can only
    // get into the next one. Answering null lets the upload go through.
    if (call === 'put') {
      void one.app.registry.rename('ethereum_1', 'Savings');
      void one.service.noteLocalChange('rename');
    }
    return null;
  };
  await one.service.sync('manual');
  account.fail = () => null;
  const typed = { anna: 'Anna B.', cleo: 'Cleo', dora: 'Dora' };
  expect(one.names).toEqual(typed);
  expect(one.app.registry.byId('ethereum_1')?.displayName).toBe('Savings');
  // A finished sync may clear only the reasons that it has dealt with; one noted while it ran must
  // survive, or the rename would wait for some other change.
  expect((await one.app.states.read()).dirtyReasons).toEqual(['rename']);

  expect(await one.service.sync('periodic')).toStrictEqual(new SyncPublished());
  await two.addWallet(ethereum);
  await two.service.enable();
  expect([two.names, two.app.registry.byId('ethereum_1')?.displayName]).toEqual([typed, 'Savings']);
  // A name that comes from the backup is passed on to the decoys as well.
  expect(two.renamedDecoys).toEqual(['Ethereum → Savings']);
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncPublished());
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
});

test('a phrase in the outbox that nothing opens is read again and gets into the backup', async () => {
  await one.addWallet(zano);
  // Only uploads fail, so the phrase is read and sealed into the outbox but doesn't get into the
  // account. That is the state 'captured'.
  account.fail = (call) => (call === 'put' ? offline : null);
  expect(await one.service.sync('manual')).toBeInstanceOf(SyncFailed);
  expect(await stateOf(one, 'zano_1')).toBe('captured');
  const entry = `/support/cloud_backup/outbox/${SeedOutbox.entryIdFor(zano.fingerprint)}.sealed`;
  await one.files.writeText(entry, 'damaged');
  account.fail = () => null;
  await one.service.sync('manual');
  // Three reads: ethereum when the backup was enabled, zano before its entry was damaged, and zano
  // once more because the entry no longer opened.
  expect([await backedUp(), one.read.length]).toEqual([['ethereum', 'zano'], 3]);
});

test('contacts that a phone has lost come back from the backup, instead of being deleted on all phones', async () => {
  await two.service.enable();
  await one.service.sync('manual');
  one.contacts.clear();
  // Marks the store as lost before the restart. Without the mark an empty address book means that
  // the user deleted everything.
  await noteLostStore(one.preferences, 'contacts');
  one.restart();
  await one.service.sync('periodic');
  await two.service.sync('periodic');
  expect([one.names, two.names]).toEqual([{ anna: 'Anna' }, { anna: 'Anna' }]);
  // The counterpart: the same emptying without a mark is a real deletion and has to reach phone
  // two.
  one.contacts.clear();
  await one.service.sync('periodic');
  await two.service.sync('periodic');
  expect(two.names).toEqual({});
});

test('a record that the backup cannot hold keeps nothing else out of it, and is deleted nowhere', async () => {
  await two.service.enable();
  // The alias makes this a record that the backup can't hold. Zano and ben are added next to it to
  // show that they still get through.
  one.contacts.set('anna', { ...one.contacts.get('anna'), alias: '@anna' });
  await one.addWallet(zano);
  one.write('ben', 'Ben');
  expect(await one.service.sync('manual')).toStrictEqual(new SyncPublished());
  await two.service.sync('manual');
  // Phone two keeps the anna it had: a record that was left out must not look like one that was
  // deleted.
  expect([await backedUp(two), two.names]).toEqual([['ethereum', 'zano'], { anna: 'Anna', ben: 'Ben' }]);
  await one.service.sync('manual');
  // The record that stays behind must not make each sync find something to publish, either.
  expect([one.contacts.get('anna')?.alias, await one.service.sync('periodic')]).toStrictEqual([
    '@anna',
    new SyncUpToDate(),
  ]);
});

test('a wallet leaves the backup for good, and no phone brings back what opens the old ones', async () => {
  await two.addWallet(zano);
  await two.service.enable();
  // Not synced yet, so the removal has to carry it along or at least leave it in place.
  one.write('anna', 'typed just now');
  await one.service.removeSeedPermanently(ethereum.fingerprint);
  // One generation is left, since the older ones still hold the removed phrase. 'skipped' keeps
  // phone one from adding the wallet again, although it still has it.
  expect([generations().length, await backedUp(), await stateOf(one), one.names.anna]).toEqual([
    1,
    ['zano'],
    'skipped',
    'typed just now',
  ]);
  // Opening the page already takes the new key over.
  await two.service.verify();
  // Both phones sync before the keys are counted: only the new keyset may remain in the account,
  // and phone two must have it in first place.
  await two.service.sync('manual');
  await one.service.sync('manual');
  const keysets = [...account.objects.keys()].filter((key) => key.startsWith('keyset'));
  expect(keysets).toEqual([`keyset ${(await one.app.keysets.read())?.keysetId}`]);
  expect((await two.app.keysets.readAll())[0]?.keysetId).toBe((await one.app.keysets.read())?.keysetId);

  expect((await one.service.addBackToBackup('ethereum_1')).outcome).toStrictEqual(new SyncPublished());
  expect([await backedUp(), await stateOf(one)]).toEqual([['ethereum', 'zano'], 'published']);
  // The wallet is back in the backup by now, so there is no removal left to undo.
  await expect(one.service.addBackToBackup('ethereum_1')).rejects.toThrow('not one removed');
});

test('a removal that broke off is ended by the next sync of any phone', async () => {
  await two.addWallet(zano);
  await two.service.enable();
  // These still contain the ethereum phrase and have to disappear in the end.
  const old = generations();
  // The generation without the wallet arrives, but not the answer.
  account.fail = (call) => (call === 'fetch' && account.calls.at(-2)?.startsWith('put') ? offline : null);
  await expect(one.service.removeSeedPermanently(ethereum.fingerprint)).rejects.toThrow('gone');
  account.fail = () => null;
  expect(generations()).toEqual(expect.arrayContaining(old));
  // Phone two ends what phone one began, so the unfinished removal must be recognisable without
  // anything stored on phone one.
  await two.service.sync('manual');
  expect(generations().filter((key) => old.includes(key))).toEqual([]);
});

test('what a later version has sealed is no reason to publish again and again', async () => {
  const keyset = await one.app.keysets.read();
  const later = { ...zano.toJson(), v: 99 };
  // Has only a fingerprint and a `toJson` with version 99, which is enough to be sealed under the
  // current key.
  const sealed = { fingerprint: zano.fingerprint, toJson: () => later } as unknown as SeedRecord;
  await one.app.outbox.put(sealed, keyset ?? AccountKeyset.generate('', 1, secureRandom), 1);
  // Makes sure that the entry does open. This is about content from a later version, not about a
  // damaged file as in the outbox test above.
  expect((await one.app.outbox.openAllWith(keyset ? [keyset] : [])).entries).toHaveLength(1);
  await one.service.sync('manual');
  expect(await one.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
});

test('a change of profile ends a sync that hangs, and no decoy sees the backup', async () => {
  const changing = new ValueNotifier(false);
  const guarded = new ProfileGuardedBackupStore(account, () => two.profile.isDecoyLoaded, changing);
  // Only phone two goes through the guard; phone one keeps using the account directly.
  two = newBackupPhone(guarded, 'two');
  await two.service.enable();
  account.hang = true;
  const { length } = account.calls;
  const sync = two.service.sync('manual');
  // Waits until a call has reached the account, so that the sync really hangs there when the
  // profile changes.
  await vi.waitUntil(() => account.calls.length > length);
  // Set before the notifier fires, so that whoever is told of the change already finds the decoy
  // loaded.
  two.profile.isDecoyLoaded = true;
  changing.value = true;
  await two.service.idle();
  expect(await sync).toEqual(new SyncSuspended());
  // Being suspended is no failure: it must neither raise the count nor leave an error text behind.
  expect(await two.app.states.read()).toMatchObject({ consecutiveFailures: 0, lastErrorText: null });
  expect((await two.service.status()).enabled).toBe(false);
  expect((await two.service.verify()).ok).toBe(false);
  expect(await two.service.eraseRemote()).toBe(0);
  await two.service.disable();
  // `disable` was called while the decoy was loaded and must not have switched off the real
  // profile's backup.
  expect((await two.app.states.read()).enabled).toBe(true);
  await expect(two.service.enable()).rejects.toThrow('could not be reached');
});

test('another account, an emptied one and a newer app wait for the user', async () => {
  const { status } = account;
  account.status = status.copyWith({ accountId: 'other' });
  // The sync that finds the reason fails with it as `pauseReason`. The next one is already paused
  // and answers with `reason`, even when the user asks for it.
  expect(await one.service.sync('periodic')).toMatchObject({ pauseReason: 'accountChanged' });
  expect(await one.service.sync('manual')).toMatchObject({ reason: 'accountChanged' });
  expect((await one.service.verify()).detail).toBe('a different provider account is signed in');
  account.status = status;
  // Enabling again is the user's answer, and it ends the pause.
  expect((await one.service.enable()).outcome).toStrictEqual(new SyncPublished());

  // Copied before the clearing, so that the same objects can be put back later.
  const objects = [...account.objects];
  account.objects.clear();
  // A backup that has vanished isn't uploaded again by itself: somebody may have erased it on
  // purpose.
  expect(await one.service.sync('periodic')).toMatchObject({ pauseReason: 'remoteDeleted' });
  expect(await one.service.sync('periodic')).toBeInstanceOf(SyncPaused);
  for (const [key, bytes] of objects) {
    account.objects.set(key, bytes);
  }
  await one.service.enable();

  const keyset = await one.app.keysets.read();
  if (keyset) {
    // Made a child of the last verified generation, so that it is the newest tip of the same
    // history and not a branch beside it.
    const parents = [(await one.app.states.read()).lastVerifiedGenerationId ?? ''];
    await putGeneration(account, keyset, { id: 'gen_newer', parents, lamport: 9, minWriterBuild: 3 });
  }
  expect(await one.service.sync('periodic')).toMatchObject({ pauseReason: 'needsNewerApp' });
  // A removal has to write a generation as well, so it is refused for the same reason as a sync.
  await expect(one.service.removeSeedPermanently(ethereum.fingerprint)).rejects.toThrow('writer build >= 3');
});

test('after a restore the phone goes on from the backup it was made of', async () => {
  const plan = await two.service.planRestore({ interactive: true });
  expect(plan.offeredSeeds.map(({ coin }) => coin)).toEqual(['ethereum']);
  await two.addWallet(ethereum);
  // Maps the fingerprint from the backup to the id that the wallet has on this phone.
  const restored = new Map([[ethereum.fingerprint, 'ethereum_1']]);
  expect((await two.service.adoptRestore(plan, restored)).recordsApplied).toBe(1);
  expect([two.names, await stateOf(two)]).toEqual([{ anna: 'Anna' }, 'published']);
  // The restore has to leave behind what both sides agree on; otherwise the first sync would take
  // the restored records for news and publish them again.
  expect(await two.service.sync('periodic')).toStrictEqual(new SyncUpToDate());
});

test('one wallet of the backup comes alive on another phone', async () => {
  await two.service.enable();
  const blocked = new WalletRecreationBlocked({ message: 'busy' });
  // When the wallet can't be made, nothing is published, so `outcome` stays null and the reason is
  // handed back.
  expect(await two.service.restoreToThisDevice(ethereum.fingerprint, async () => blocked)).toEqual(
    expect.objectContaining({ recreation: blocked, outcome: null }),
  );
  const { outcome } = await two.service.restoreToThisDevice(ethereum.fingerprint, async (record) => {
    // The callback makes the wallet and names its id, by which the service can then mark it as
    // published.
    await two.addWallet(record, 'ethereum_5');
    return new WalletAlreadyHere({ walletId: 'ethereum_5' });
  });
  expect([outcome, await stateOf(two, 'ethereum_5')]).toStrictEqual([new SyncPublished(), 'published']);
  await expect(two.service.restoreToThisDevice('fp1:none', async () => blocked)).rejects.toMatchObject({
    kind: 'notFound',
  });
});

test('switched off, the phone forgets the backup; erased, it is gone', async () => {
  await one.service.disable();
  // Switching off forgets on this phone only: the two objects left in the account are the
  // generation and its keyset.
  expect([(await one.service.status()).enabled, await stateOf(one), account.objects.size]).toEqual([
    false,
    'notCaptured',
    2,
  ]);
  // Works although the backup is switched off, and returns how many objects were deleted.
  expect(await one.service.eraseRemote()).toBe(2);
  expect(account.objects.size).toBe(0);
  expect((await one.service.enable()).outcome).toStrictEqual(new SyncPublished());
});

test('an upload that comes back as something else is taken away again', async () => {
  // The ids from before the upload. Fetching any other fails, so only the new generation can't be
  // read back.
  const before = [...account.objects.keys()];
  one.write('ben', 'Ben');
  account.fail = (call, id) =>
    call === 'fetch' && !before.some((key) => key.endsWith(id))
      ? new CloudStoreException('notFound', 'not whole')
      : null;
  expect(await one.service.sync('manual')).toMatchObject({ kind: 'verification' });
  // The generation that couldn't be verified is gone again, and the one before it still stands.
  expect([...account.objects.keys()]).toEqual(before);
});

test('a phone that ended while it took changes over does not undo what was typed elsewhere since', async () => {
  await two.service.enable();
  one.write('anna', 'second');
  await one.service.sync('manual');
  // The address book has the new name by now, and nothing else was stored.
  two.app.contactsCollector.onWritten = () => void two.killAfter(0);
  await Promise.race([two.service.sync('manual'), two.killAfter(Number.POSITIVE_INFINITY)]);
  // The new name is in the address book, but the sync ended before it could be settled as agreed.
  expect(two.names).toEqual({ anna: 'second' });
  one.write('anna', 'third');
  await one.service.sync('manual');
  two.restart();
  // After the restart, 'second' must count as having arrived, not as typed here. Measured against
  // the older agreement on 'Anna' it would look like a change made on phone two and could win over
  // 'third'.
  await two.service.sync('manual');
  await one.service.sync('manual');
  expect([one.names, two.names]).toEqual([{ anna: 'third' }, { anna: 'third' }]);
});

test('neither a restore nor "off and on" undoes what was typed here, or elsewhere meanwhile', async () => {
  one.write('ben', 'Ben');
  await two.service.enable();
  await one.service.sync('manual');
  await two.service.sync('manual');

  one.write('anna', 'new address');
  one.contacts.delete('ben');
  // A restore without new wallets, while an edit and a deletion are still unpublished. Neither may
  // be undone by the older backup.
  await one.service.adoptRestore(await one.service.planRestore(), new Map());
  expect(one.names).toEqual({ anna: 'new address' });

  await two.service.disable();
  two.write('cleo', 'Cleo');
  await two.service.enable();
  await one.service.sync('manual');
  // Phone two last synced when it was enabled, before phone one did, and still has 'new address'.
  // So the restore on phone one has published it already.
  expect([one.names, two.names]).toEqual(Array(2).fill({ anna: 'new address', cleo: 'Cleo' }));

  await two.service.disable();
  // Deleted while the backup is off. What was last agreed on has to outlive `disable`, or cleo
  // would look like a record that this phone never had and would come back.
  two.contacts.delete('cleo');
  await two.service.adoptRestore(await two.service.planRestore(), new Map());
  await one.service.sync('manual');
  expect([one.names, two.names]).toEqual(Array(2).fill({ anna: 'new address' }));
});

test('what went with a deleted wallet comes back with it, and is deleted on no other phone', async () => {
  const orders = new Map([[ethereum.fingerprint, { wallet: ethereum.fingerprint, order: ['a'] }]]);
  const store = new MemoryCollector(assetOrderSection, orders);
  two = newBackupPhone(account, 'two', { stores: [store] });
  await two.addWallet(ethereum);
  await two.service.enable();
  await two.service.disable();
  // The order goes with the wallet, and the wallet returns as 'ethereum_2'. As the agreed state
  // knew it as 'ethereum_1', the missing order doesn't count as deleted by the user and is fetched
  // from the backup.
  await two.app.registry.remove('ethereum_1');
  orders.clear();
  await two.addWallet(ethereum, 'ethereum_2');
  await two.service.enable();
  expect([...orders.keys()]).toEqual([ethereum.fingerprint]);
});

test.each([
  ['"Check backup"', () => one.service.verify()],
  ['the next automatic sync', () => one.service.sync('periodic')],
])('%s mends a backup whose newest file was cut, and nothing typed is undone', async (_, look) => {
  const cut = new Set<string>();
  // Overwrites the newest generation with nine bytes and remembers its id, so that `account.fail`
  // can refuse it from then on.
  const cutNewest = async () => {
    const { lastVerifiedGenerationId: id } = await one.app.states.read();
    cut.add(`${id}`);
    account.objects.set(`generation ${id}`, new Uint8Array(9));
  };
  const failure = new CloudStoreException('notFound', 'not whole');
  account.fail = (_, id) => (cut.has(id) ? failure : null);
  await one.addWallet(zano);
  one.write('anna', 'Anna B.');
  await one.service.sync('manual');
  await cutNewest();
  const told: unknown[] = [];
  // `verify` returns a report and no sync outcome, so a mending that it sets off shows only here.
  // Exactly one publication is expected.
  one.service.outcomes.listen((outcome) => told.push(outcome));
  await look();
  expect(told).toEqual([new SyncPublished()]);
  // From here on uploads fail too, so the checks below see what `look` has mended and can't mend
  // anything themselves.
  account.fail = (call, id) => (call === 'put' || cut.has(id) ? failure : null);
  expect([await backedUp(), one.names]).toEqual([['ethereum', 'zano'], { anna: 'Anna B.' }]);
  // A new phone remembers nothing of the cut file. No unreadable tip means that the mended
  // generation has taken its place as the newest.
  const newcomer = newBackupPhone(account, 'new');
  expect((await newcomer.service.planRestore()).unreadableTips).toEqual([]);

  // Cut once more while uploads fail: without a way to mend it, the check has to say so.
  await cutNewest();
  expect((await one.service.verify()).ok).toBe(false);
});

test('a backup of another device that this one has no key to is told of, until it has', async () => {
  // The keyset isn't put into the account yet, so the generation made with it can't be opened
  // here.
  const keyset = AccountKeyset.generate('ks_other', 1, secureRandom);
  await putGeneration(account, keyset, { id: 'gen_other' });
  const tells = async () => {
    await one.service.sync('periodic');
    return (await one.service.status()).hasOtherPassword;
  };
  // It may only be late.
  expect(await tells()).toBe(false);
  // Only when the account itself reports another password is the user told. An unreadable
  // generation alone was not enough.
  account.status = account.status.copyWith({ hasOtherPassword: true });
  expect(await tells()).toBe(true);
  await putKeyset(account, keyset);
  expect(await tells()).toBe(false);
});

test('a backup that was begun anew is newer than what other phones remember of the old one', async () => {
  await two.service.enable();
  // Phone two still remembers 'Anna' from the erased history. The new history must not look older
  // than that memory, or the old name would win when phone two is enabled again.
  await one.service.eraseRemote();
  await one.service.enable();
  one.write('anna', 'typed since');
  await one.service.sync('manual');
  await two.service.disable();
  await two.service.enable();
  expect(two.names).toEqual({ anna: 'typed since' });
});
