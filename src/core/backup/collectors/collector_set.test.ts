/*
 * Runs the collectors together, from the stores of one TestPhone into a payload and from there
 * into another. Both phones are started anew for each test, and use() fills the first with data
 * for every section. The tests then cover a full restore, sections that no collector knows,
 * duplicate collectors, a store that fails and stores that were lost.
 */
import { beforeEach, expect, test } from 'vitest';
import { OwnedAliases } from '../../aliases/owned_aliases';
import { Asset } from '../../assets/asset';
import { BrowserBookmark } from '../../browser/browser_bookmark';
import { BrowserBookmarkStore } from '../../browser/browser_bookmark_store';
import { CoinType } from '../../coins/coin_type';
import { sampleContact } from '../../contacts/testing/sample_contacts';
import { DirectDepositStore } from '../../direct_deposit/direct_deposit_store';
import { TransactionNote } from '../../notes/transaction_note';
import { settings } from '../../preferences/settings';
import { SharedNotesConfigStore } from '../../shared_notes/shared_notes_config_store';
import { lostStoresKey } from '../../storage/note_lost_store';
import { sampleSwap } from '../../swaps/testing/sample_swap';
import { AppLogger } from '../../utils/logger';
import { BackupPayload } from '../format/backup_payload';
import { cloudSections } from '../format/sections/section_registry';
import { CollectorSet } from './collector_set';
import { recordsOf, TestPhone, zanoAddress, zanoWallet } from './testing/test_phone';

const token = new Asset({
  id: 'ethereum:0x1',
  ticker: 'OWN',
  name: 'Own',
  decimals: 6,
  chain: 'ethereum',
  network: 'mainnet',
  contract: '0x1',
});
/**
 * The template for a bookmark of the user's own; use() puts the coin's name in place of the empty
 * one.
 */
const ownBookmark = {
  id: 'own',
  name: '',
  url: 'https://shop.test/',
  description: 'Sells',
  iconAsset: null,
  iconUrl: null,
  curated: false,
  createdAt: 1,
};
const alice = sampleContact(CoinType.bitcoin, { id: 'alice' });

let phone: TestPhone;
let other: TestPhone;
beforeEach(async () => {
  phone = await TestPhone.start('old');
  other = await TestPhone.start('new');
});

const note = (walletId: string, text: string, txId = 'tx') =>
  new TransactionNote({ walletId, txId, note: text, updatedAt: new Date(5) });
const addContact = ({ contacts }: TestPhone, contact: object) =>
  contacts.writeAll((stored) => ({ contacts: [...stored, contact], result: undefined }));

/** One thing of each kind. */
async function use({
  bookmarks,
  nodes,
  notes,
  orders,
  preferences,
  recipients,
  swaps,
  tokens,
  visibility,
  ...rest
}: TestPhone) {
  // Local wallet ids contain the phone's name, here 'old_zano' for the phone 'old'. A record that
  // kept such an id would be of no use on the other phone.
  const walletId = `${rest.name}_zano`;
  await addContact(phone, alice.toJSON());
  await notes.upsertNote(note(walletId, 'rent'));
  await recipients.remember({ walletId, txId: 'tx', address: 'Zx1', alias: 'bob' });
  await new OwnedAliases(preferences).write(walletId, ['alice']);
  await nodes.addCustomNode(CoinType.tron, 'https://own.test:443', { label: 'Own' });
  await tokens.add(token);
  // A shown asset gets a record only if it isn't on by default, so this has to be a token that the
  // user added.
  await visibility.setEnabled(token.id, true);
  await orders.setOrder(walletId, ['b', 'a']);
  await swaps.upsert(sampleSwap({ walletId }));
  await new SharedNotesConfigStore(preferences).setAuthor(walletId, 'Al');
  await settings.hidesDust.of(CoinType.tron).write(preferences, false);
  await new DirectDepositStore(preferences).writeRawEntry(zanoAddress, {
    addresses: { BTC: 'bc1' },
    fee: { basePercent: 1, markupBps: 50, floorUsd: 1 },
    minSwapUsd: 20,
  });
  for (const coin of CoinType.values.filter(BrowserBookmarkStore.supportsCoin)) {
    const store = bookmarks.forCoin(coin);
    // Read before the save, so that the first entry is one the store lists by itself. Saving fills
    // the bookmarks section, and removing that entry fills the one for hidden dapps.
    const [first] = store.read();
    await store.save(new BrowserBookmark({ ...ownBookmark, name: coin.name }));
    await store.remove(first?.id ?? fail());
  }
}

test('another phone gets all of it, under its own wallets', async () => {
  await use(phone);
  const payload = await phone.backUp();
  payload.validate();
  let restores = 0;
  other.restored.addListener(() => {
    restores += 1;
  });
  const { identities } = other.context;
  const { failed, reports } = await other.collectors.applyAdditively({
    payload,
    identities,
    keepLocal: true,
  });
  // As many announcements as collectors: each section had something to write and told of it once.
  expect([failed, restores]).toEqual([[], phone.collectors.collectors.length]);
  // A collector for which use() creates nothing would have no report, so this fails for a new
  // collector until use() covers it.
  expect([...reports.values()].map(String)).toEqual(
    phone.collectors.collectors.map(() => 'ImportReport(applied 1, deleted 0, skipped 0)'),
  );
  // New objects on the same device read what was really stored, not what the first ones still have
  // in memory.
  const restarted = new TestPhone(other.name, other.device);
  for (const [name, set] of payload.sections) {
    expect(await restarted.collect(name), name).toEqual(new Map(set.live.map(({ data, id }) => [id, data])));
  }
  // The note was written under the first phone's wallet id and has to turn up under this phone's.
  expect(await other.notes.allForWallet(other.walletId)).toEqual(new Map([['tx', 'rent']]));

  // With keepLocal the records would be dropped before any collector saw them, and the check would
  // prove nothing. Without it each collector has to find by itself that nothing is left to do.
  const again = await other.collectors.applyAdditively({ payload, identities, keepLocal: false });
  expect([...again.reports.values()].every(({ applied }) => applied === 0)).toBe(true);
});

test('sections of later versions travel along', async () => {
  const later = recordsOf({ one: { name: 'A shop' } });
  const payload = BackupPayload.empty.withSection('later', later);
  const next = await phone.collectors.advanceAll(payload, phone.context, later.live[0]?.version ?? fail());
  // The very same object, as no collector has a section of this name. The version passed above is
  // just borrowed from the record.
  expect(next.sections.get('later')).toBe(later);
  // Compares by identity: a collector with a codec of its own making would fail, even if the name
  // fits.
  expect(phone.collectors.collectors.every(({ codec }) => cloudSections.get(codec.name) === codec)).toBe(
    true,
  );
});

/**
 * The return type never lets it stand after ?? and takes undefined out of the result's type.
 */
function fail(): never {
  throw new Error('no record');
}

test('a section has one collector', () => {
  const { collectors } = phone.collectors;
  expect(() => new CollectorSet([...collectors, phone.collector('contacts')])).toThrow(
    'duplicate collector for a section',
  );
});

test('what is there stays when a file is added to it, and one broken store keeps no other back', async () => {
  await use(phone);
  // A record of null is a deletion. This one names a note that the other phone has, and adding a
  // file must not carry it out.
  const payload = (await phone.backUp()).withSection('tx_notes', recordsOf({ [`${zanoWallet}|gone`]: null }));
  // The same id as in the payload but another name, so a restore that overwrites would show.
  await addContact(other, { ...alice.toJSON(), name: 'My Alice' });
  await other.notes.upsertNote(note(other.walletId, 'mine', 'gone'));
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  // Breaks the writing of user tokens alone. The log line expected below has the type of the error
  // but not its message.
  other.tokens.add = () => Promise.reject(new TypeError('secret'));
  const { identities } = other.context;
  const { failed, reports } = await other.collectors.applyAdditively({
    payload,
    identities,
    keepLocal: true,
  });
  AppLogger.init();
  expect(failed).toEqual(['user_tokens']);
  expect(lines).toContain('BackupFile: applying section user_tokens failed (TypeError); skipped.');
  // Contacts and notes have no report because nothing was left to apply, which isn't a failure.
  // Preferences come last in the order of collectors, so their report shows that the work went on
  // after the broken store.
  expect([reports.has('contacts'), reports.has('tx_notes'), reports.has('preferences')]).toEqual([
    false,
    false,
    true,
  ]);
  expect([...(await other.collect('contacts')).values()]).toMatchObject([{ name: 'My Alice' }]);
  expect((await other.collect('tx_notes')).size).toBe(1);
});

test('a store that begins anew is noted, whatever becomes of the app', async () => {
  const lost = (of: TestPhone) => new Set(of.preferences.getStringList(lostStoresKey));
  await use(phone);
  // Cleared first, so that the next check shows that collecting from a sound store notes nothing.
  await phone.preferences.remove(lostStoresKey);
  await phone.collect('contacts');
  expect(lost(phone)).toEqual(new Set());

  await phone.database.close();
  // The folder of databases has gone, and the app ends before the new one is ready.
  phone.device.databases.losses.set('/databases/app.db', 'missing');
  // This isn't JSON, so the contacts are there but can't be read, unlike the database, which is
  // missing.
  await phone.device.files.writeText('/support/contacts.json', '\0\0');
  const restarted = new TestPhone('old', phone.device);
  // Opened and closed before any collector asks for it, so the loss has to be noted at this point
  // or it goes unnoticed.
  await (await phone.device.databases.open('/databases/app.db')).close();
  expect([(await restarted.collect('contacts')).size, (await restarted.collect('tx_notes')).size]).toEqual([
    0, 0,
  ]);
  // Both collections above are empty, just as on a phone that was never used; the noted names are
  // what tells the two cases apart.
  expect(lost(restarted)).toEqual(new Set(['contacts', 'database']));
});
