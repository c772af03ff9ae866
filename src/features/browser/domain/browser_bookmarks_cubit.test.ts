/*
 * Runs the bookmark list on a fake device, with a fetcher whose replies the tests give by hand.
 * Each fetch queues its address and an open promise in `fetches`; `answer` takes the oldest one
 * out and settles it. The preferences ask for the profile through a callback, so a test changes
 * the profile by assigning `profile` and then resetting the cubit.
 */
import { setImmediate } from 'node:timers/promises';
import { beforeEach, expect, test } from 'vitest';
import { BrowserBookmarkStores } from '#/core/browser/browser_bookmark_stores';
import { CoinType } from '#/core/coins/coin_type';
import { ProfileId } from '#/core/profile/profile_id';
import { ProfilePreferences } from '#/core/profile/profile_preferences';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { RestoredData } from '#/core/storage/restored_data';
import { StorageLosses } from '#/core/storage/storage_losses';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { createFakeDevice } from '#/platform/fake_device';
import { BookmarkMetadata } from '../data/bookmark_metadata';
import { BrowserBookmarksCubit } from './browser_bookmarks_cubit';

const { monero, tron, zano } = CoinType;
const decoy = '0123456789ab' as ProfileId;
const shop = new BookmarkMetadata({ name: 'The shop', description: 'Sells', iconUrl: 'https://shop.test/i' });

let profile: ProfileId;
let session: WalletSessionManager;
let stores: BrowserBookmarkStores;
let cubit: BrowserBookmarksCubit;
let fetches: { readonly url: string; readonly answer: PromiseWithResolvers<BookmarkMetadata> }[];
beforeEach(() => {
  const device = createFakeDevice();
  profile = ProfileId.real;
  session = new WalletSessionManager();
  stores = new BrowserBookmarkStores(new ProfilePreferences(device.preferences, () => profile));
  fetches = [];
  cubit = new BrowserBookmarksCubit({
    stores,
    session,
    fetcher: {
      fetch(url) {
        const answer = Promise.withResolvers<BookmarkMetadata>();
        fetches.push({ url, answer });
        return answer.promise;
      },
    },
    restored: new RestoredData(),
    losses: new StorageLosses(),
    clock: device.clock,
  });
});

const open = (coin: CoinType) => session.begin(coin.name, new FakeLifecycleWallet(coin));
const names = () => cubit.state.bookmarks.map(({ name }) => name);
const last = () => cubit.state.bookmarks.at(-1) ?? expect.fail();
/**
 * The wait for `setImmediate` lets the promise chain behind the reply run on before the test looks
 * at the list.
 */
async function answer(metadata: BookmarkMetadata): Promise<void> {
  fetches.shift()?.answer.resolve(metadata);
  await setImmediate();
}
/**
 * The profile must change before the reset, because the reset reads the store again at once.
 */
async function changeProfile(): Promise<void> {
  session.lock();
  profile = decoy;
  await cubit.resetForProfile();
}

test('the list follows the open wallet to chains that have one', () => {
  open(tron);
  expect([cubit.state.coin, names()]).toEqual([tron, ['SunSwap', 'JustLend', 'TRONSCAN']]);
  // Neither the lock nor a Monero wallet moves the list away from Tron.
  session.lock();
  open(monero);
  expect(cubit.state.coin).toBe(tron);
});

test('a bookmark without details gets those that its page has, but for what the user wrote', async () => {
  expect([cubit.add('', 'word'), cubit.add('', 'shop.test')]).toEqual([false, true]);
  expect(last().name).toBe('shop.test');
  await answer(shop);
  expect(last()).toMatchObject({ name: 'The shop', description: 'Sells', iconUrl: 'https://shop.test/i' });

  // A new address with both details empty starts a second read. 'Mine' isn't the host name, so the
  // page's name doesn't replace it.
  cubit.edit(last().copyWith({ name: 'Mine', url: 'other.test', description: '', iconUrl: null }));
  await answer(shop);
  expect(last()).toMatchObject({ name: 'Mine', url: 'https://other.test/', description: 'Sells' });
  // A blank name becomes the host. The address is the same as before, so nothing is fetched.
  cubit.edit(last().copyWith({ name: ' ' }));
  expect([last().name, fetches]).toEqual(['other.test', []]);
});

test('what was removed while its page was read stays away', async () => {
  cubit.add('Shop', 'shop.test');
  // Removed while the fetch is open: when the reply comes, no stored row has this id any more.
  cubit.remove(last());
  await answer(shop);
  expect(names()).not.toContain('Shop');
});

test('a suggestion that was removed comes back to its place, and never twice', () => {
  const [first = expect.fail()] = cubit.state.bookmarks;
  cubit.remove(first);
  expect(names()).not.toContain(first.name);
  cubit.add('', first.url);
  expect(names()[0]).toBe(first.name);
  // A typed name is saved under the suggestion's own id, so the list still has seven entries.
  cubit.add('Dollars', first.url);
  expect([names()[0], names().length]).toEqual(['Dollars', 7]);
});

test('an undone removal goes to its own chain, and to no other profile', async () => {
  // Details are handed over here, so no fetch starts.
  cubit.add('Shop', 'shop.test', shop);
  const undo = cubit.remove(last());
  open(tron);
  // The undo keeps the Zano store from the time of the removal, although Tron is in front now.
  undo();
  expect(names()).not.toContain('Shop');
  expect(stores.forCoin(zano).read().at(-1)?.name).toBe('Shop');

  open(zano);
  const undoLater = cubit.remove(last());
  await changeProfile();
  // The reset has raised the profile count, so this undo writes nothing.
  undoLater();
  expect(stores.forCoin(zano).storedRows).toEqual([]);
});

test('an order that was dragged stays', () => {
  const { bookmarks } = cubit.state;
  cubit.arrange(bookmarks.toReversed());
  expect(cubit.state.bookmarks).toEqual(bookmarks.toReversed());
});

test('missing details are looked up once for each chain, and never for the profile before', async () => {
  // Empty replies leave both rows without details, which gives the fill below something to look
  // up.
  for (const host of ['a', 'b']) {
    cubit.add(host, `${host}.test`);
    await answer(BookmarkMetadata.empty);
  }
  cubit.fillMissingMetadata();
  cubit.fillMissingMetadata();
  // The second call finds a run going. That run asks for one page at a time, so b.test has to wait
  // for a.test.
  expect(fetches.map(({ url }) => url)).toEqual(['https://a.test/']);
  // Taken out of the queue, so that it can be answered after the profile has changed.
  const late = fetches.shift();

  await changeProfile();
  cubit.add('own', 'own.test');
  await answer(BookmarkMetadata.empty);
  cubit.fillMissingMetadata();
  expect(fetches.map(({ url }) => url)).toEqual(['https://own.test/']);
  // The old run wakes up, sees another profile and stops: it neither saves this reply nor goes on
  // to b.test.
  late?.answer.resolve(shop);
  await setImmediate();
  expect(fetches).toHaveLength(1);
  await answer(shop);
  expect(last()).toMatchObject({ name: 'own', description: 'Sells' });
  expect(stores.forCoin(zano).isMetadataFilled).toBe(true);

  // Back in the first profile, the run that was cut short has left no mark and no details.
  profile = ProfileId.real;
  expect(stores.forCoin(zano).isMetadataFilled).toBe(false);
  expect(stores.forCoin(zano).storedRows.map(({ description }) => description)).toEqual(['', '']);
});
