/*
 * Runs the collectors of the backup sections against a test phone, a fresh one for each test.
 * Applying records to a section answers with a report, and collecting reads back what the section
 * would back up. A table covers what is written, deleted and refused per section. The tests after
 * it deal with changes made during a sync, entries that can't be read, removed wallets and what
 * the first versions knew.
 */
import { beforeEach, expect, test } from 'vitest';
import { VerifiedAssets } from '../../assets/verified_assets';
import { curatedBookmarksFor } from '../../browser/curated_bookmarks';
import { CoinType } from '../../coins/coin_type';
import { sampleAddresses, sampleContact } from '../../contacts/testing/sample_contacts';
import { TransactionNote } from '../../notes/transaction_note';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { jsonDouble } from '../format/json/json_numbers';
import { monero, recordsOf, TestPhone, zanoAddress, zanoWallet } from './testing/test_phone';

const txId = `${zanoWallet}|tx`;
const usdt = VerifiedAssets.usdtOnEthereum;
const stranger = `fp1:${'c'.repeat(64)}`;
/**
 * The defaults belong together with txId above, so a test that changes the wallet has to change
 * the record's id too.
 */
const noteOf = (text: string, updatedAtMs = 5, wallet = zanoWallet): JsonObject => ({
  wallet,
  txId: 'tx',
  text,
  updatedAtMs,
});
/**
 * bc1q and 38 letters make up the 42 characters of such a bitcoin address. The letters b, i and o
 * don't occur in that format, while a, c, d, e and f do.
 */
const addressOf = (letter: string) => `bc1q${letter.repeat(38)}`;
const contactOf = (given: JsonObject = {}): JsonObject => ({
  name: 'Al',
  address: addressOf('a'),
  alias: '',
  coin: 'bitcoin',
  createdAtMs: 1,
  updatedAtMs: 2,
  ...given,
});
const nodeOf = (coin: string, address: string): JsonObject => ({ coin, label: '', address, scheme: 'https' });
const tokenOf = (chain: string, contract = '0x1'): JsonObject => ({
  chain,
  network: 'mainnet',
  ticker: 'T',
  name: '',
  decimals: 6,
  contract,
});
const bookmarkOf = (given: JsonObject = {}): JsonObject => ({
  name: 'Shop',
  url: 'https://shop.test/',
  description: '',
  curated: false,
  createdAtMs: 1,
  ...given,
});
const depositsOf = (address: string, given: JsonObject = {}): JsonObject => ({
  zanoAddress: address,
  enabled: false,
  userId: 'u',
  addresses: { BTC: 'bc1' },
  fee: { basePercent: 0.5, markupBps: 50, floorUsd: jsonDouble(1) },
  minSwapUsd: jsonDouble(20),
  updatedAt: '2026-01-01T00:00:00Z',
  ...given,
});
/**
 * Worked out at each call, because the phone is a new one in each test and doesn't exist yet when
 * the table below is built.
 */
const presetId = () => `zano|${phone.nodes.activeNode(CoinType.zano).address}`;

let phone: TestPhone;
beforeEach(async () => {
  phone = await TestPhone.start('old');
});

interface Case {
  readonly what: string;
  readonly section: string;
  readonly held?: Readonly<Record<string, JsonObject>>;
  readonly records: () => Readonly<Record<string, JsonObject | null>>;
  /** Applied, deleted, and why others were not. */
  readonly outcome: readonly [number, number, ...string[]];
  /** The ids that the phone has then. */
  readonly left: readonly string[];
}

const cases: readonly Case[] = [
  {
    what: 'a contact takes the place of the one with its id, none is doubled, and all could have been typed',
    section: 'contacts',
    held: { a: contactOf(), b: contactOf({ address: '', alias: 'bob', coin: 'zano' }) },
    records: () => ({
      a: contactOf({ name: 'New' }),
      c: contactOf(),
      d: contactOf({ address: '', alias: 'BOB', coin: 'zano' }),
      e: contactOf({ coin: 'dogecoin' }),
      f: contactOf({ address: sampleAddresses.tron, coin: 'tron' }),
      g: contactOf({ coin: 'tron' }),
      h: contactOf({ address: ` ${addressOf('c')}` }),
      i: contactOf({ address: addressOf('d'), name: 'Al'.repeat(50) }),
      j: contactOf({ address: '', alias: 'bob' }),
    }),
    outcome: [
      2,
      0,
      'c: duplicate of a local contact',
      'd: duplicate of a local contact',
      'e: coin not supported by this build',
      'g: invalid address',
      'h: not as contacts are stored',
      'i: not as contacts are stored',
      'j: invalid alias',
    ],
    left: ['a', 'b', 'f'],
  },
  {
    what: 'a contact that was deleted and added anew is no twin of itself',
    section: 'contacts',
    held: { a: contactOf() },
    // b stands first and has the address of a, yet it must pass. It does so because a is no longer
    // among the held records when b is checked. The deletion of an id that isn't here counts for
    // nothing.
    records: () => ({ b: contactOf(), a: null, unknown: null }),
    outcome: [1, 1],
    left: ['b'],
  },
  {
    what: 'a note goes to its wallet, and one of another phone’s wallet waits',
    section: 'tx_notes',
    held: { [`${monero}|tx`]: noteOf('old', 5, monero) },
    // A note for an absent wallet is refused with a reason and offered again later; a deletion for
    // that wallet is neither counted nor reported.
    records: () => ({
      [txId]: noteOf('rent'),
      [`${monero}|tx`]: null,
      [`${stranger}|tx`]: noteOf('x', 5, stranger),
      [`${stranger}|gone`]: null,
    }),
    outcome: [1, 1, `${stranger}|tx: wallet not on this device`],
    left: [txId],
  },
  {
    what: 'a text that is as long as a file would keep its screen from being drawn',
    section: 'tx_notes',
    records: () => ({ [txId]: noteOf('W'.repeat(10_001)) }),
    outcome: [0, 0, `${txId}: text too long`],
    left: [],
  },
  {
    what: 'a note with an impossible time would make all notes unreadable',
    section: 'tx_notes',
    // This many milliseconds, about 9.007e15, is past 8.64e15, the furthest that a JavaScript Date
    // reaches.
    records: () => ({ [txId]: noteOf('rent', Number.MAX_SAFE_INTEGER) }),
    outcome: [0, 0, `${txId}: time out of range`],
    left: [],
  },
  {
    what: 'what the phone knows of its aliases stays',
    section: 'aliases',
    held: { [zanoWallet]: { wallet: zanoWallet, aliases: ['alice'] } },
    // Nothing is written and no reason is given: the record counts as settled, not as refused.
    records: () => ({ [zanoWallet]: { wallet: zanoWallet, aliases: ['bob'] } }),
    outcome: [0, 0],
    left: [zanoWallet],
  },
  {
    what: 'shared notes are switched off by a deletion, once',
    section: 'shared_notes_config',
    held: { [zanoWallet]: { wallet: zanoWallet, enabled: true, author: 'Al' } },
    // The phone has nothing for the second wallet, so its deletion isn't counted.
    records: () => ({ [zanoWallet]: null, [monero]: null }),
    outcome: [0, 1],
    left: [],
  },
  {
    what: 'a node is added where it can be used, and never for one that the app has',
    section: 'custom_nodes',
    held: { 'tron|own.test:1': nodeOf('tron', 'own.test:1') },
    // A function, since presetId needs the phone of the running test. The other label for
    // own.test:1 is neither applied nor refused, because that node is here already; new.test:1 for
    // tron is the one applied.
    records: () => ({
      'tron|own.test:1': { ...nodeOf('tron', 'own.test:1'), label: 'Other' },
      'tron|new.test:1': nodeOf('tron', 'new.test:1'),
      'dogecoin|new.test:1': nodeOf('dogecoin', 'new.test:1'),
      'tron|no address': nodeOf('tron', 'no address'),
      [presetId()]: nodeOf('zano', phone.nodes.activeNode(CoinType.zano).address),
    }),
    outcome: [
      1,
      0,
      'dogecoin|new.test:1: coin not supported by this build',
      'tron|no address: invalid node address',
      'preset: node known to this build',
    ],
    left: ['tron|own.test:1', 'tron|new.test:1'],
  },
  {
    what: 'a token needs a chain that has tokens, and changes none that the app knows',
    section: 'user_tokens',
    held: { 'ethereum:0x1': tokenOf('ethereum'), 'tron:0x1': tokenOf('tron') },
    // The new ticker U for a token that is here already is passed over without a reason, so
    // nothing is applied and tron:0x1 is the one deletion. ethereum:0x2 is refused because its
    // data has another contract than its id says.
    records: () => ({
      'ethereum:0x1': { ...tokenOf('ethereum'), ticker: 'U' },
      'tron:0x1': null,
      'bitcoin:0x1': tokenOf('bitcoin'),
      [usdt.id]: { ...tokenOf('ethereum', usdt.contract ?? ''), decimals: 9 },
      'ethereum:0x2': tokenOf('ethereum', usdt.contract ?? ''),
      'ethereum:0x3': { ...tokenOf('ethereum', '0x3'), decimals: 1_000_000_000 },
      'ethereum:0x4': { ...tokenOf('ethereum', '0x4'), ticker: 'W'.repeat(1_000) },
    }),
    outcome: [
      0,
      1,
      'bitcoin:0x1: chain not supported by this build',
      `${usdt.id}: token known to this build`,
      'ethereum:0x2: id of another token',
      'ethereum:0x3: decimals out of range',
      'ethereum:0x4: not named as tokens are',
    ],
    left: ['ethereum:0x1'],
  },
  {
    what: 'a hidden asset is shown again, and what always shows is left alone',
    section: 'asset_visibility',
    held: { own: { state: 'enabled' }, [VerifiedAssets.usdtOnTron.id]: { state: 'disabled' } },
    // The last record adds to neither count and gets no reason, as hiding has no effect on an
    // asset that always shows.
    records: () => ({
      own: { state: 'disabled' },
      [VerifiedAssets.usdtOnTron.id]: null,
      [VerifiedAssets.zano.id]: { state: 'disabled' },
    }),
    outcome: [1, 1],
    left: ['own'],
  },
  {
    what: 'a bookmark takes the place of the one with its id, in the browser of its chain',
    section: 'bookmarks_tron',
    held: {
      a: bookmarkOf(),
      b: bookmarkOf({ iconAsset: 'x', curated: true, createdAtMs: 0 }),
      c: bookmarkOf(),
    },
    // Unlike contacts, bookmarks may be doubled: d has the same address as a and c and is still
    // written. So a and d are the two applied.
    records: () => ({
      a: bookmarkOf({ name: 'New' }),
      b: null,
      d: bookmarkOf(),
      unknown: null,
      e: bookmarkOf({ url: 'file:///etc/passwd' }),
    }),
    outcome: [2, 1, 'e: no address of the web'],
    left: ['a', 'c', 'd'],
  },
  {
    what: 'a suggestion that was removed elsewhere is hidden here, and comes back the same way',
    section: 'hidden_dapps',
    held: { 'zano-trade': {}, 'zano-stats': {} },
    records: () => ({ 'zano-trade': {}, 'zano-stats': null, 'zebec-card': {}, unknown: null }),
    outcome: [1, 1],
    left: ['zano-trade', 'zebec-card'],
  },
  {
    what: 'direct deposits go to the wallet with the address, and the phone’s own stay',
    section: 'direct_deposit',
    held: { [zanoAddress]: depositsOf(zanoAddress) },
    // The other userId and the switch are not taken over, since the entry here counts as settled.
    // Zx2 belongs to no wallet here, and there is nothing of Zx3 to delete.
    records: () => ({
      [zanoAddress]: depositsOf(zanoAddress, { enabled: true, userId: 'other' }),
      Zx2: depositsOf('Zx2'),
      Zx3: null,
    }),
    outcome: [0, 0, 'Zx2: wallet not on this device'],
    left: [zanoAddress],
  },
  {
    what: 'only settings that the app has are written',
    section: 'preferences',
    held: { haptics_enabled: { type: 'bool', value: false }, locale: { type: 'string', value: 'de' } },
    // The last two would reach into the phone's own list of wallets if any key were accepted. The
    // deletion leaves no trace in the report, while the write is refused by name.
    records: () => ({
      haptics_enabled: { type: 'bool', value: true },
      locale: null,
      hide_dust_dogecoin: { type: 'bool', value: true },
      wallet_registry_v1: { type: 'string', value: '[]' },
      active_wallet_id: null,
    }),
    outcome: [1, 1, 'hide_dust_dogecoin: unknown preference', 'wallet_registry_v1: unknown preference'],
    left: ['haptics_enabled'],
  },
];

test.each(cases)('$what', async ({ held = {}, left, outcome, records, section }) => {
  await phone.apply(section, held);
  const named = (text: string) => text.replace(presetId(), 'preset');
  const { applied, deleted, skipped, skippedIds } = await phone.apply(section, records());
  expect([applied, deleted, ...skipped.map(named)]).toEqual(outcome);
  expect(skippedIds.size).toBe(skipped.length);
  expect([...(await phone.collect(section)).keys()]).toEqual(left);
  // The same records once more must find nothing to do, or each sync would write again.
  expect(await phone.apply(section, records())).toMatchObject({ applied: 0, deleted: 0 });
});

test('what the user changes during a sync stays, and is still to be backed up', async () => {
  const before = {
    same: contactOf(),
    edited: contactOf({ address: addressOf('c') }),
    deleted: contactOf({ address: addressOf('d') }),
  };
  await phone.apply('contacts', before);
  await phone.apply('tx_notes', { [txId]: noteOf('rent') });
  // Both snapshots have to be taken before the edits below, for an import tells what the user
  // changed by comparing the phone with them.
  const contacts = await phone.collect('contacts');
  const notes = await phone.collect('tx_notes');

  await phone.apply('contacts', {
    edited: contactOf({ address: addressOf('e') }),
    deleted: null,
    added: contactOf({ address: addressOf('f') }),
  });
  await phone.apply('tx_notes', { [txId]: noteOf('rent, May') });
  const report = await phone.apply(
    'contacts',
    { ...before, same: contactOf({ name: 'From elsewhere' }) },
    contacts,
  );
  // Just the contact left alone in the meantime takes the backup's version. The one deleted here
  // isn't brought back, and the added one is named although the arriving records don't mention it.
  expect([report.applied, report.changedIds]).toEqual([1, new Set(['edited', 'deleted', 'added'])]);
  expect(await phone.collect('contacts')).toEqual(
    new Map([
      ['same', contactOf({ name: 'From elsewhere' })],
      ['edited', contactOf({ address: addressOf('e') })],
      ['added', contactOf({ address: addressOf('f') })],
    ]),
  );
  // Even a deletion from elsewhere gives way to a note edited since the snapshot.
  expect((await phone.apply('tx_notes', { [txId]: null }, notes)).changedIds).toEqual(new Set([txId]));
  expect(await phone.collect('tx_notes')).toEqual(new Map([[txId, noteOf('rent, May')]]));
});

test('what only this phone keeps of a contact outlives a new name from elsewhere', async () => {
  // The section has no field for the picture, so this goes into the store directly. It survives
  // because a written record is laid over the stored JSON instead of replacing it.
  const kept = { ...sampleContact(CoinType.zano, { id: 'a' }).toJSON(), picture: 'anna.png' };
  await phone.contacts.writeAll(() => ({ contacts: [kept], result: undefined }));
  await phone.apply('contacts', { a: contactOf({ name: 'Anna' }) });
  expect(await phone.contacts.readAll()).toMatchObject([{ name: 'Anna', picture: 'anna.png' }]);
});

test('what the backup can’t hold keeps nothing else out of it, and is deleted nowhere', async () => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  // Its alias with the @ in front is what keeps it out of the section: later is made from the same
  // contact with an empty alias, and that one is collected even though its chain is unknown here.
  const old = sampleContact(CoinType.zano, { id: 'old', alias: '@alice', name: 'secret' });
  const unreadable = { id: 'unreadable', createdAt: 'x' };
  const later = { ...old.toJSON(), id: 'later', alias: '', coin: 'dogecoin' };
  await phone.contacts.writeAll(() => ({ contacts: [old.toJSON(), unreadable, later], result: undefined }));
  await phone.apply('contacts', { fine: contactOf() });

  const collected = await phone.collect('contacts');
  AppLogger.init();
  expect([...collected].map(([id, { coin }]) => [id, coin])).toEqual([
    ['later', 'dogecoin'],
    ['fine', 'bitcoin'],
  ]);
  // The message gives a number and the section, but neither ids nor names from the address book.
  expect(lines).toEqual(["Backup: 2 record(s) of section contacts can't be backed up; left out."]);
  const inBackup = recordsOf({ old: contactOf(), unreadable: contactOf(), gone: contactOf() });
  const collector = phone.collector('contacts');
  // Left out of the backup isn't the same as deleted: old and unreadable are still in the store,
  // so just gone may be taken for a deletion by the user.
  expect(inBackup.live.filter((record) => collector.owns(record, phone.context)).map(({ id }) => id)).toEqual(
    ['gone'],
  );
  const { identities } = phone.context;
  const report = await collector.apply(
    recordsOf({ old: contactOf({ address: addressOf('c') }), unreadable: null }),
    {
      identities,
      collected,
    },
  );
  // The two are missing from the snapshot as well, yet they must not pass for newly added, be
  // overwritten or be deleted.
  expect([report.changedIds.size, report.applied, report.deleted]).toEqual([0, 0, 0]);
  expect(await phone.contacts.readAll()).toEqual(expect.arrayContaining([old.toJSON(), unreadable, later]));
});

test('a token that can’t be read is deleted nowhere, nor is one behind it', async () => {
  const fine = 'ethereum:0x2';
  const damaged = 'ethereum:0x1';
  await phone.apply('user_tokens', { [damaged]: tokenOf('ethereum'), [fine]: tokenOf('ethereum', '0x2') });
  const stored = JSON.parse(phone.preferences.getString('user_tokens_ethereum') ?? '');
  delete stored[0].ticker;
  await phone.preferences.setString('user_tokens_ethereum', JSON.stringify(stored));
  // Makes the store read the damaged list; until then it may answer from what it has in memory.
  await phone.tokens.resetForProfile();
  expect([...(await phone.collect('user_tokens')).keys()]).toEqual([fine]);
  const collector = phone.collector('user_tokens');
  const { live } = recordsOf({
    [damaged]: tokenOf('ethereum'),
    'ethereum:0x3': tokenOf('ethereum', '0x3'),
    [usdt.id]: tokenOf('ethereum', usdt.contract ?? ''),
  });
  // The damaged token is still stored and the last one is known to the app, so neither counts as
  // deleted. The middle one is simply not here.
  expect(live.map((record) => collector.owns(record, phone.context))).toEqual([false, true, false]);
});

test('a wallet that is removed during a sync takes its notes along, and only from this phone', async () => {
  const settings = { wallet: zanoWallet, order: ['a'] };
  await phone.apply('tx_notes', { [txId]: noteOf('rent'), [`${monero}|tx`]: noteOf('x', 5, monero) });
  await phone.apply('asset_order', { [zanoWallet]: settings });
  // Fetched before the wallet goes, as it would be for a sync already under way, so its identities
  // still list that wallet.
  const { context } = phone;
  await phone.registry.remove(phone.walletId);
  await phone.database.deleteWalletRows(phone.walletId);
  await phone.orders.clearOrder(phone.walletId);

  const held = recordsOf({ [txId]: noteOf('rent'), [`${monero}|gone`]: noteOf('x', 5, monero) });
  const notes = phone.collector('tx_notes');
  const orders = phone.collector('asset_order');
  await notes.collect(context);
  // Without the look at the registry the first would be true, and the note would be deleted on the
  // user's other devices.
  expect(held.live.map((record) => notes.owns(record, context))).toEqual([false, true]);
  expect(recordsOf({ [zanoWallet]: settings }).live.map((record) => orders.owns(record, context))).toEqual([
    false,
  ]);
  const report = await phone.apply('tx_notes', { [txId]: noteOf('rent') });
  expect(report.skipped).toEqual([`${txId}: wallet not on this device`]);
});

test('what the app suggests in its browser may get another name, and leads nowhere else', async () => {
  const [{ id, url } = { id: '', url: '' }] = curatedBookmarksFor(CoinType.ethereum);
  const renamed = { [id]: bookmarkOf({ name: 'My shop', url, curated: true }) };
  expect((await phone.apply('bookmarks_ethereum', renamed)).applied).toBe(1);
  // The same id as before with another address: the name may change, the page may not.
  const redirected = { [id]: bookmarkOf({ url: 'https://shop.test/', curated: true }) };
  expect((await phone.apply('bookmarks_ethereum', redirected)).skipped).toEqual([
    `${id}: another page than the suggested one`,
  ]);
});

test('direct deposits arrive switched off, with the figures that they left with', async () => {
  const arriving = depositsOf(zanoAddress, { enabled: true });
  expect((await phone.apply('direct_deposit', { [zanoAddress]: arriving })).applied).toBe(1);
  // depositsOf is switched off unless told otherwise, so this compares the figures exactly and
  // shows that the arriving true was dropped.
  expect(await phone.collect('direct_deposit')).toEqual(new Map([[zanoAddress, depositsOf(zanoAddress)]]));
  expect((await phone.apply('direct_deposit', { [zanoAddress]: null })).deleted).toBe(1);
  expect((await phone.collect('direct_deposit')).size).toBe(0);
});

test('a node that this version has itself is not taken for one that the user deleted', () => {
  const nodes = phone.collector('custom_nodes');
  const { address } = phone.nodes.activeNode(CoinType.zano);
  const { live } = recordsOf({
    [presetId()]: nodeOf('zano', address),
    'zcash|zec.rocks:443': nodeOf('zcash', 'zec.rocks:443'),
    'zano|own.test:1': nodeOf('zano', 'own.test:1'),
  });
  // The first two are among the app's own nodes, so their absence from the user's list says
  // nothing. The third could only have been removed by the user.
  expect(live.map((record) => nodes.owns(record, phone.context))).toEqual([false, false, true]);
});

test('wallets whose phrase was not captured yet are named, and of two with one phrase the first counts', async () => {
  const rows = ['late', phone.walletId].map(
    (walletId) => new TransactionNote({ walletId, txId: 'tx', note: walletId, updatedAt: new Date(5) }),
  );
  // Written to the store directly, because a record names its wallet by a fingerprint and late has
  // none.
  await phone.notes.changeAll(async () => ({ written: rows, deleted: [] }));
  await phone.orders.setOrder('later', ['a']);
  expect((await phone.collect('tx_notes')).size).toBe(1);
  await phone.collect('asset_order');
  // The context gathers these over both collections: late comes from the notes and later from the
  // asset order.
  expect(phone.context.walletsWithoutFingerprint).toEqual(new Set(['late', 'later']));
});

test('the first versions keep only what they knew', () => {
  const kept = (section: string, id: string, data: JsonObject) =>
    recordsOf({ [id]: data }).live.every((record) => phone.collector(section).keptByWriterBuild1(record));
  expect([
    kept('contacts', 'a', contactOf()),
    kept('user_tokens', 'a', tokenOf('ethereum')),
    kept('preferences', 'hide_dust_zano', {}),
    kept('preferences', 'locale', {}),
    kept('tx_notes', txId, noteOf('')),
  ]).toEqual([true, true, true, true, true]);
  // The same sections as above except for the nodes, but with coins that the first versions didn't
  // have; for the setting, the coin is read from the end of its key.
  expect([
    kept('contacts', 'a', contactOf({ coin: 'tron' })),
    kept('custom_nodes', 'a', nodeOf('solana', 'a')),
    kept('user_tokens', 'a', tokenOf('tron')),
    kept('preferences', 'hide_dust_tron', {}),
  ]).toEqual([false, false, false, false]);
});
