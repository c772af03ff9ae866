/*
 * Exercises a wallet registry on top of fake preferences, with no device storage involved. The
 * registry reads its text in the constructor, so a test seeds the stored text first and only then
 * builds the registry. From there the tests call its methods and compare three outcomes: the
 * records in memory, the raw text under the key, and the changes reported through `onLocalChange`.
 * The raw text matters because a write serialises the whole list, so editing one wallet could harm
 * its neighbours.
 */
import { expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { ActiveProfile } from '../profile/active_profile';
import { ProfilePreferences } from '../profile/profile_preferences';
import { WalletRecord } from './wallet_record';
import { WalletRegistry } from './wallet_registry';

const key = 'wallet_registry_v1';

/**
 * The order of the fields counts here and in `full`, because the first test compares the stored
 * text character by character.
 */
const plain =
  '{"id":"zano_1","coin":"zano","displayName":"Zano Wallet","createdAt":1,"backupConfirmed":true}';
/**
 * The balance is above 2^53, so a detour through a number would lose digits. The escaped quotes
 * and the braces in the name are there to trip a reader that finds records by counting brackets.
 */
const full =
  '{"id":"zcash_2","coin":"zcash","displayName":"Rent {\\"old\\"}","createdAt":1750000000000,' +
  '"receiveAddress":"u1","swapPayoutAddress":"t1","backupConfirmed":false,' +
  '"balanceAtomic":"12345678901234567890","restorePending":true,"nameSetByUser":true,"hasPassphrase":false}';
const unknownCoin =
  '{"id":"dogecoin_3","coin":"dogecoin","displayName":"Dog","createdAt":3,"backupConfirmed":true}';

/**
 * Without an argument the key is absent altogether. `stored` reads at the time of the call, so it
 * shows the effect of the writes so far.
 */
function setUp(text?: string) {
  const preferences = new FakePreferences(text === undefined ? [] : [[key, { kind: 'string', value: text }]]);
  const registry = new WalletRegistry(preferences);
  const changes: string[] = [];
  registry.onLocalChange = (change) => changes.push(change);
  return { preferences, registry, changes, stored: () => preferences.getString(key) };
}

/**
 * The names become stored records `id_0`, `id_1` and so on, none marked as named by the user,
 * which the alias and backfill tests depend on.
 */
function withNames(coin: CoinType, ...names: string[]) {
  const records = names.map(
    (displayName, index) => new WalletRecord({ id: `id_${index}`, coin, displayName, createdAt: index }),
  );
  return setUp(JSON.stringify(records));
}

const namesOf = (registry: WalletRegistry) => registry.all.map(({ displayName }) => displayName);

test('records are written as they were read', async () => {
  const { registry, stored } = setUp(`[${plain},${full},${unknownCoin}]`);
  expect(registry.byId('zcash_2')?.balanceAtomic).toBe(12345678901234567890n);
  // A coin the app doesn't know is shown as Zano in memory, yet the comparison below expects
  // `dogecoin` in the text again.
  expect(registry.byId('dogecoin_3')?.coin).toBe(CoinType.zano);
  await registry.rename('zano_1', 'Savings');
  // Besides the name, `rename` sets `nameSetByUser`, which is written right after
  // `backupConfirmed`.
  const renamed = plain
    .replace('Zano Wallet', 'Savings')
    .replace('"backupConfirmed":true', '"backupConfirmed":true,"nameSetByUser":true');
  expect(stored()).toBe(`[${renamed},${full},${unknownCoin}]`);
});

test('an old record lacks what came later, and an unreadable balance is none', () => {
  const record = WalletRecord.fromJson({ id: 'a', displayName: 'A', createdAt: 0, balanceAtomic: 5 });
  expect(record).toEqual(
    new WalletRecord({ id: 'a', coin: CoinType.zano, displayName: 'A', createdAt: 0, backupConfirmed: true }),
  );
  // `BigInt` alone would be too lenient: it turns a blank into 0n and `0x10` into 16n, which would
  // show as real balances, and it throws on `1.5`.
  for (const balanceAtomic of ['', ' ', '0x10', '1.5']) {
    expect(WalletRecord.fromJson({ ...record?.toJSON(), balanceAtomic })?.balanceAtomic).toBeNull();
  }
});

test.each([
  ['a record without an id', `[${plain},{"coin":"zano"},${full}]`, ['zano_1', 'zcash_2']],
  ['a text that was cut off', `[${plain},${full},{"id":"zano_9","displa`, ['zano_1', 'zcash_2']],
  ['something else entirely', 'Ω', []],
])('damage hides no sound record and its text is kept: %s', async (_, text, ids) => {
  const { preferences, registry, stored } = setUp(text);
  expect(registry.all.map(({ id }) => id)).toEqual(ids);
  expect(registry.mayHaveWallets).toBe(true);
  // Loading writes nothing. The damaged text stays in its place until the first write moves it
  // aside.
  expect(stored()).toBe(text);

  // Each removal gives the registry a new array, so this loop keeps walking the old one
  // undisturbed.
  for (const { id } of registry.all) {
    await registry.remove(id);
  }
  // With `Ω` the loop has nothing to remove. Removing an absent id still stores the list, and that
  // write moves the text aside. In the other cases it has already moved, so it must not appear
  // twice.
  await registry.remove('none');
  expect(stored()).toBe('[]');
  expect(preferences.getStringList('wallet_registry_v1_damaged')).toEqual([text]);

  // Same id as in `full` but another name, which shows the source of the listed record: the text
  // set aside wins where it still holds `zcash_2`, otherwise the record passed in is used.
  const found = WalletRecord.fromJson({ ...JSON.parse(full), displayName: 'Zcash Wallet' });
  await registry.importLegacy(found ?? expect.unreachable());
  expect(namesOf(registry)).toEqual([ids.includes('zcash_2') ? 'Rent {"old"}' : 'Zcash Wallet']);
});

test.each([undefined, '', '[]'])('a profile without wallets (%j)', (text) => {
  const { registry } = setUp(text);
  expect([registry.all, registry.mayHaveWallets]).toEqual([[], false]);
});

test('a wallet added again takes the last place', async () => {
  const { registry, preferences } = setUp(`[${plain},${full}]`);
  const added = await registry.add({
    id: 'zano_1',
    coin: CoinType.zano,
    displayName: 'Again',
    createdAt: 5,
    backupConfirmed: false,
  });
  expect(registry.all.map(({ id }) => id)).toEqual(['zcash_2', 'zano_1']);
  // A second registry on the same preferences knows only what was stored, so this checks the
  // written record and not the one in memory.
  expect(new WalletRegistry(preferences).byId('zano_1')).toEqual(added);
});

test('only what a backup should follow is told, and only when it changed something', async () => {
  const { registry, preferences, changes } = setUp(`[${plain},${full}]`);
  const write = vi.spyOn(preferences, 'setString');
  await registry.rename('zcash_2', 'Rent {"old"}');
  await registry.setBalance('zcash_2', 12345678901234567890n);
  await registry.setReceiveAddress('unknown', 'u2');
  await registry.applyAliasName('zcash_2', 'rent');
  await registry.clearAliasName('zano_1', 'rent');
  await registry.clearRestorePending('zano_1');
  await registry.importLegacy(
    new WalletRecord({ id: 'zano_1', coin: CoinType.zano, displayName: '', createdAt: 0 }),
  );
  expect([write.mock.calls.length, changes]).toEqual([0, []]);

  await registry.setBalance('zcash_2', 0n);
  await registry.markBackupConfirmed('zcash_2');
  await registry.remove('unknown');
  // The balance and the confirmed backup are written but not reported. The third write comes from
  // `remove`, which stores even when the id is absent but reports only a list that became shorter.
  expect([write.mock.calls.length, changes]).toEqual([3, []]);

  await registry.clearRestorePending('zcash_2');
  // The alias steps must come before the rename, which marks the name as the user's and would make
  // them do nothing.
  await registry.applyAliasName('zano_1', 'rent');
  await registry.clearAliasName('zano_1', 'rent');
  await registry.rename('zano_1', 'Savings');
  await registry.remove('zano_1');
  expect(changes).toEqual(['recovered', 'alias', 'alias', 'rename', 'delete']);
});

// The plain name is for a coin without wallets. Beside others the rows give the lowest free number
// from 2 on, even if the plain name is free, as with `Savings`.
test.each([
  [[], 'Zano Wallet'],
  [['Zano Wallet', 'Zano 3'], 'Zano 2'],
  [['Savings'], 'Zano 2'],
  [['Zano 2', 'Zano 3'], 'Zano 4'],
])('beside %j a new wallet is called %s', (names, suggested) => {
  const { registry } = withNames(CoinType.zano, ...names);
  expect(registry.suggestDisplayName(CoinType.zano)).toBe(suggested);
});

// Unlike a new wallet, this one gets the plain name back whenever no other wallet of the coin has
// it, so `Savings` leads to `Zano Wallet` here and not to `Zano 2`.
test.each([
  [['@bob'], 'Zano Wallet'],
  [['@bob', 'Savings'], 'Zano Wallet'],
  [['@bob', 'Zano Wallet', 'Zano 2'], 'Zano 3'],
])('%j: the first gets a default name when its alias goes', async (names, expected) => {
  const { registry } = withNames(CoinType.zano, ...names);
  await registry.clearAliasName('id_0', 'bob');
  expect(namesOf(registry)[0]).toBe(expected);
});

test('wallets of a coin with the same name are told apart, once', async () => {
  const { registry } = withNames(
    CoinType.monero,
    'Monero Wallet',
    'Monero Wallet',
    'Monero 2',
    'Monero Wallet',
  );
  expect(await registry.dedupeDisplayNames()).toBe(true);
  // The second wallet can't become `Monero 2`, because names further down the list count as taken
  // too. It gets 3, and the last one then finds 2 and 3 in use and gets 4.
  expect(namesOf(registry)).toEqual(['Monero Wallet', 'Monero 3', 'Monero 2', 'Monero 4']);
  expect(await registry.dedupeDisplayNames()).toBe(false);
});

test('names that the app did not make up are marked as the user’s', async () => {
  const { registry } = withNames(
    CoinType.bitcoin,
    'Bitcoin Wallet',
    'Bitcoin 12',
    'Bitcoin Cash Wallet',
    '@bob',
  );
  expect(await registry.backfillUserNamedRecords()).toBe(true);
  // `Bitcoin Cash Wallet` begins and ends like a default name but is none for this coin. An alias
  // counts as the user's name as well.
  expect(registry.all.map(({ nameSetByUser }) => nameSetByUser)).toEqual([false, false, true, true]);
  expect(await registry.backfillUserNamedRecords()).toBe(false);
});

test('only chains that scan for a history keep a pending restore', async () => {
  // The replacement changes the id along with the coin, so the list holds two distinct wallets
  // that are both pending.
  const bitcoin = full.replaceAll('zcash', 'bitcoin');
  const { registry } = setUp(`[${full},${bitcoin}]`);
  expect(await registry.backfillRestorePending()).toBe(true);
  expect(registry.all.map(({ restorePending }) => restorePending)).toEqual([true, false]);
  expect(await registry.backfillRestorePending()).toBe(false);
});

test('another profile has other wallets', async () => {
  const profile = new ActiveProfile();
  const store = new FakePreferences();
  // The id is asked for through a function, so assigning `profile.id` later redirects the same
  // preferences object to other keys.
  const registry = new WalletRegistry(new ProfilePreferences(store, () => profile.id));
  await registry.add({ id: 'zano_1', coin: CoinType.zano, displayName: 'Real', createdAt: 1 });
  profile.id = '0123456789ab';
  await registry.resetForProfile();
  expect(registry.all).toEqual([]);
  // This wallet belongs to the profile just left. Its id is not in the reloaded list, so the write
  // is dropped and reaches neither profile.
  await registry.setReceiveAddress('zano_1', 'late answer');
  await registry.add({ id: 'zano_2', coin: CoinType.zano, displayName: 'Decoy', createdAt: 2 });
  expect(store.getString(key)).not.toMatch(/late|Decoy/);
  expect(store.getString(`profile.0123456789ab.${key}`)).not.toMatch(/late|Real/);
});

// Both addresses are set in both rows, so the coin alone decides which one is used.
test.each([
  [CoinType.zcash, 't1'],
  [CoinType.bitcoin, 'u1'],
])('providers pay out to %s at %s', (coin, address) => {
  const record = new WalletRecord({
    id: 'a',
    coin,
    displayName: 'A',
    createdAt: 0,
    receiveAddress: 'u1',
    swapPayoutAddress: 't1',
  });
  expect(record.providerPayoutAddress).toBe(address);
  expect(record.copyWith({ receiveAddress: '', swapPayoutAddress: '' }).providerPayoutAddress).toBeNull();
});
