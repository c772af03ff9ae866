/*
 * Runs the permission stores over fake preferences, in which one JSON text holds the grants of a
 * store. A store keeps no copy of its own, so a second one over the same preferences sees what the
 * first one wrote. The tests go from granting and revoking to failed writes and damaged text.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CompanionPermissionStore, EthPermissionStore, forgetGrants } from './dapp_permission_store';

const key = 'companion_permissions_v1';
const shop = 'https://shop.example';

test('grants belong to one site and one wallet, and go one by one', async () => {
  const preferences = new FakePreferences();
  const store = new CompanionPermissionStore(preferences);
  // "balance" is kept once because the lists are merged through a set, and "everything" is dropped
  // because it is not among the allowed names.
  await store.grant(shop, 'Zx1', ['balance', 'balance', 'everything']);
  await store.grant(shop, 'Zx1', ['general']);
  await store.grant(shop, 'Zx2', ['history']);

  expect(store.grantsFor(shop, 'Zx1')).toEqual(['balance', 'general']);
  // The origin is compared whole, so another scheme is another site.
  expect(store.grantsFor('http://shop.example', 'Zx1')).toEqual([]);
  // Grants are read into maps, where a name that plain objects inherit finds nothing.
  expect(store.grantsFor(shop, 'constructor')).toEqual([]);

  await store.revoke(shop, 'Zx1');
  expect(new CompanionPermissionStore(preferences).all).toEqual(
    new Map([[shop, new Map([['Zx2', ['history']]])]]),
  );
  // With its last wallet the site's own entry goes too, so no empty object stays behind.
  await store.revoke(shop, 'Zx2');
  expect(preferences.getString(key)).toBe('{}');
});

test('of a wallet that is deleted nothing stays, however its chain writes addresses', async () => {
  const preferences = new FakePreferences();
  const store = new EthPermissionStore(preferences);
  await store.grant(shop, '0xab', ['eth_accounts']);
  await store.grant(shop, '0xcd', ['eth_accounts']);
  await preferences.setStringList('solana_signed_for_pages_v1', ['what it paid']);
  await forgetGrants(preferences, '0xAB');
  expect(store.all).toEqual(new Map([[shop, new Map([['0xcd', ['eth_accounts']]])]]));
  expect(preferences.getStringList('solana_signed_for_pages_v1')).toBeNull();
});

test('a site that could not be forgotten is still there, so that nobody takes it for disconnected', async () => {
  const preferences = new FakePreferences();
  const store = new CompanionPermissionStore(preferences);
  await store.grant(shop, 'Zx1', ['balance']);
  // The write that puts the grant back fails as well; the first error is the one that reaches the
  // caller.
  preferences.fail = () => new Error('ENOSPC');
  await expect(store.revoke(shop, 'Zx1')).rejects.toThrow('ENOSPC');
  expect(store.grantsFor(shop, 'Zx1')).toEqual(['balance']);

  preferences.fail = () => null;
  await store.revoke(shop, 'Zx1');
  expect(preferences.getString(key)).toBe('{}');
});

// In the last case 7 and "everything" are filtered out of a list, a wallet without a list is
// skipped, and a site left with no wallets is dropped.
test.each([
  ['not JSON', '{', {}],
  ['a list', '[1]', {}],
  [
    'some of it',
    `{"${shop}":{"Zx1":[7,"everything","general"],"Zx2":7},"https://a.example":7}`,
    { [shop]: { Zx1: ['general'] } },
  ],
])('of a damaged list it keeps what can be read: %s', async (_, text, kept) => {
  const preferences = new FakePreferences();
  await preferences.setString(key, text);
  const { all } = new CompanionPermissionStore(preferences);
  expect(Object.fromEntries([...all].map(([site, wallets]) => [site, Object.fromEntries(wallets)]))).toEqual(
    kept,
  );
});
