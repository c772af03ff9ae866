/*
 * Checks how bookmark records meet the rows stored on a phone: what a record doesn't carry has to
 * survive an edit, and rows that can't be read must not pass for deleted ones.
 */
import { expect, test } from 'vitest';
import { BrowserBookmark } from '../../browser/browser_bookmark';
import { CoinType } from '../../coins/coin_type';
import { recordsOf, TestPhone } from './testing/test_phone';

const shop = new BrowserBookmark({
  id: 'a',
  name: 'Shop',
  url: 'https://shop.test/',
  description: '',
  iconAsset: null,
  iconUrl: 'https://shop.test/icon.png',
  curated: false,
  createdAt: 1,
});
/**
 * The same bookmark as a record: without iconUrl, and with the time under another name.
 */
const data = { name: 'Shop', url: shop.url, description: '', curated: false, createdAtMs: 1 };

test('a bookmark keeps the icon that was found for it until its address changes', async () => {
  const phone = await TestPhone.start('old');
  const store = phone.bookmarks.forCoin(CoinType.zano);
  await store.save(shop);
  await phone.apply('bookmarks', { a: { ...data, name: 'Our shop' } });
  expect(store.read().at(-1)).toEqual(shop.copyWith({ name: 'Our shop' }));
  await phone.apply('bookmarks', { a: { ...data, url: 'https://other.test/' } });
  expect(store.storedRow('a')?.iconUrl).toBeNull();
});

test('what can’t be read here is deleted nowhere', async () => {
  const phone = await TestPhone.start('old');
  const rows = JSON.stringify([shop, { id: 'later', name: 5 }]);
  await phone.preferences.setString('browser_bookmarks_v1', rows);
  expect([...(await phone.collect('bookmarks')).keys()]).toEqual(['a']);
  const { live } = recordsOf({ later: data, gone: data });
  const collector = phone.collector('bookmarks');
  // The row 'later' is stored but has a number for its name, so it is missing from the records
  // without being deleted. Nothing is stored for 'gone', so its absence does count.
  expect(live.map((record) => collector.owns(record, phone.context))).toEqual([false, true]);

  // An object where a list belongs makes the whole store unreadable, and then not even 'gone' may
  // count as deleted.
  await phone.preferences.setString('browser_bookmarks_v1', '{}');
  expect((await phone.collect('bookmarks')).size).toBe(0);
  expect(live.map((record) => collector.owns(record, phone.context))).toEqual([false, false]);
});
