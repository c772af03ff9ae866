import { beforeEach, expect, test, vi } from 'vitest';
import { FeatureFlags } from '#/config/feature_flags';
import { createFakeDevice } from '#/platform/fake_device';
import { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';
import { lostStoresKey } from '../storage/note_lost_store';
import { BrowserBookmark } from './browser_bookmark';
import { BrowserBookmarkStore } from './browser_bookmark_store';

const { ethereum, zano } = CoinType;

let preferences: AppPreferences;
let store: BrowserBookmarkStore;
beforeEach(() => {
  ({ preferences } = createFakeDevice());
  store = new BrowserBookmarkStore(preferences, ethereum);
});

const bookmark = (id: string, createdAt = 1, url = `https://${id}.test/`) =>
  new BrowserBookmark({
    id,
    name: id,
    url,
    description: '',
    iconAsset: null,
    iconUrl: null,
    curated: false,
    createdAt,
  });
const shown = () => new BrowserBookmarkStore(preferences, ethereum).read().map(({ id }) => id);

test('a new profile has the suggestions of each chain, without exchanges where these may not show', () => {
  const all = ['tindral-dollar-eth', 'zebec-card-eth', 'uniswap', 'cow-swap', 'aave', 'wrapped-zano-eth'];
  expect(shown()).toEqual([...all, 'ens', 'revoke-cash', 'etherscan']);
  const swaps = vi.spyOn(FeatureFlags, 'enableSwapDApps', 'get').mockReturnValue(false);
  expect(shown()).toEqual(['zebec-card-eth', 'aave', 'wrapped-zano-eth', 'ens', 'revoke-cash', 'etherscan']);
  swaps.mockRestore();
  expect(() => new BrowserBookmarkStore(preferences, CoinType.monero)).toThrow('has no dApp browser');
});

test('a suggestion that was renamed keeps its place, and one that was removed comes back to it', async () => {
  await store.saveOrder(['ens', 'gone', 'aave']);
  const aave = store.curatedFor('http://APP.aave.com:8080?x#y');
  expect(aave?.id).toBe('aave');
  await store.save(aave?.copyWith({ name: 'Loans' }) ?? expect.fail());
  expect(store.read()[1]?.name).toBe('Loans');
  await store.remove('aave');
  expect([shown().includes('aave'), store.lookup('https://app.aave.com')]).toEqual([false, null]);
  expect(store.curatedFor('https://app.aave.com')?.name).toBe('Aave');
  await store.unhide('aave');
  expect(store.read()[1]?.name).toBe('Aave');
});

test('own bookmarks follow by age, in their chain only', async () => {
  await store.save(bookmark('new', 3));
  await store.save(bookmark('old', 2));
  expect(shown().slice(-2)).toEqual(['old', 'new']);
  await store.remove('new');
  expect(shown().at(-1)).toBe('old');
  expect(new BrowserBookmarkStore(preferences, zano).storedRows).toEqual([]);
});

test('the hundred newest stay', async () => {
  await store.save(bookmark('oldest', 0));
  for (let number = 1; number <= 100; number += 1) {
    await store.save(bookmark(`${number}`, 1000 - number));
  }
  expect([store.storedRows.length, store.storedRow('oldest'), store.storedRow('100')?.name]).toEqual([
    100,
    null,
    '100',
  ]);
});

test.each([
  ['{"id":"a"}', []],
  ['[', []],
  [JSON.stringify([{ id: 'a', name: 'A' }, { id: 'b', name: 'B', url: 'b.test' }, 5]), ['b']],
])('of what is stored as %s the readable part shows', async (text, ids) => {
  await preferences.setString('browser_bookmarks_ethereum_v1', text);
  expect(store.storedRows.map(({ id }) => id)).toEqual(ids);
});

test('a bookmark is stored without what says nothing, and read as it was', () => {
  const plain = bookmark('a', 0);
  expect(JSON.stringify(plain)).toBe('{"id":"a","name":"a","url":"https://a.test/"}');
  const full = plain.copyWith({
    description: 'd',
    iconAsset: 'i',
    iconUrl: 'u',
    curated: true,
    createdAt: 5,
  });
  for (const one of [plain, full]) {
    expect(BrowserBookmark.fromJson(JSON.parse(JSON.stringify(one)))).toEqual(one);
  }
  const shop = bookmark('a', 0, 'https://me:secret@www.shop.test:81/a?b#c');
  expect([shop.host, shop.faviconUrl]).toEqual(['shop.test', 'https://www.shop.test:81/favicon.ico']);
});

test.each([
  ['{}', true],
  ['[{"id":"x"}]', true],
  ['[]', false],
])('what a damaged list (%s) held is not taken for deleted bookmarks', async (stored, isLost) => {
  await preferences.setString('browser_bookmarks_ethereum_v1', stored);
  await store.save(bookmark('new'));
  expect(store.storedRows.map(({ id }) => id)).toEqual(['new']);
  expect(preferences.getStringList(lostStoresKey)).toEqual(isLost ? ['preferences'] : null);
});
