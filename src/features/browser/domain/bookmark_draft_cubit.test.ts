/*
 * Drives a bookmark draft through typing, reading and saving, on fake timers and with page reads
 * that the tests answer by hand. `start` gives the draft a `load` that parks an open promise in
 * `reads` under the host name, so a test decides when a page replies, or that it never does. Time
 * moves through `pause`, which also lets settled promises run what waits for them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { curatedBookmarksFor } from '#/core/browser/curated_bookmarks';
import { CoinType } from '#/core/coins/coin_type';
import { BookmarkMetadata } from '../data/bookmark_metadata';
import { BookmarkDraftCubit, type BookmarkDraftOptions } from './bookmark_draft_cubit';

const shop = new BookmarkMetadata({ name: 'The shop', description: 'Sells', iconUrl: null });
const curated = curatedBookmarksFor(CoinType.zano)[3] ?? expect.fail();
const own = new BrowserBookmark({
  ...curated,
  id: 'own',
  name: 'Mine',
  url: 'https://own.test/',
  curated: false,
});

let reads: Map<string, PromiseWithResolvers<BookmarkMetadata>>;
beforeEach(() => {
  vi.useFakeTimers();
  reads = new Map();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The options are spread last, so a test can replace `load` or `curatedFor`. An address given here
 * is read at once, without the typing pause.
 */
function start(options: Partial<BookmarkDraftOptions> = {}): BookmarkDraftCubit {
  const draft = new BookmarkDraftCubit({
    load(url) {
      const read = Promise.withResolvers<BookmarkMetadata>();
      reads.set(new URL(url).hostname, read);
      return read.promise;
    },
    curatedFor: (url) => (url === curated.url ? curated : null),
    ...options,
  });
  draft.start();
  return draft;
}
const pause = (ms = 800) => vi.advanceTimersByTimeAsync(ms);

test('the page gives its name until the user types one', async () => {
  const draft = start();
  draft.changeUrl('shop.test');
  // One millisecond short of the 800 that `changeUrl` waits: nothing is read yet, but the preview
  // already counts as loading.
  await pause(799);
  expect([reads.size, draft.preview?.isLoading, draft.preview?.bookmark.name]).toEqual([
    0,
    true,
    'shop.test',
  ]);
  await pause(1);
  reads.get('shop.test')?.resolve(shop);
  await pause(0);
  expect([draft.state.name, draft.preview?.isLoading]).toEqual(['The shop', false]);

  draft.changeUrl('other.test');
  // 'The shop' was filled in and not typed, so it goes together with its address.
  expect(draft.state.name).toBe('');
  draft.changeName('My own');
  await pause();
  reads.get('other.test')?.resolve(shop);
  expect(await draft.submit()).toEqual({ name: 'My own', url: 'https://other.test/', metadata: shop });
});

test('what the page before says comes too late', async () => {
  const draft = start({ initialUrl: 'slow.test' });
  draft.changeUrl('shop.test');
  // `changeUrl` has let go of this read, so its late reply no longer matches `#reading` and is
  // dropped.
  reads.get('slow.test')?.resolve(shop);
  await pause(0);
  expect([draft.state.name, draft.state.metadata]).toEqual(['', null]);
});

test('a suggested web app is known without reading it', async () => {
  const draft = start({ initialUrl: curated.url });
  expect([draft.state.name, draft.preview?.bookmark.description]).toEqual([
    curated.name,
    curated.description,
  ]);
  expect(await draft.submit()).toEqual({ name: curated.name, url: curated.url, metadata: null });
  expect(reads.size).toBe(0);
});

test('a bookmark is read anew only for another address', async () => {
  const draft = start({ initial: own });
  // With an initial bookmark even an emptied name counts as typed: the preview falls back to the
  // host, not to 'Mine'.
  draft.changeName('');
  expect(draft.preview).toMatchObject({ bookmark: { name: 'own.test' }, isLoading: false });
  expect(await draft.submit()).toEqual({ name: '', url: own.url, metadata: null });
  draft.changeUrl('shop.test');
  expect(draft.preview).toMatchObject({ bookmark: { name: 'shop.test', description: '' }, isLoading: true });
  await pause();
  expect([...reads.keys()]).toEqual(['shop.test']);
});

test('saving waits for the page, but not long, and happens once', async () => {
  const draft = start({ initialUrl: 'shop.test' });
  const saved = draft.submit();
  // The first call has set `isSaving` before its first wait, so the second gets null.
  expect([await draft.submit(), draft.state.isSaving]).toEqual([null, true]);
  // The page never replies; after the full 6,000 ms the empty details are saved instead.
  await pause(6_000);
  expect((await saved)?.metadata).toBe(BookmarkMetadata.empty);
});

test('what is no address is refused until it changes', async () => {
  const draft = start();
  draft.changeUrl('word');
  expect([await draft.submit(), draft.state.hasAddressError, draft.preview]).toEqual([null, true, null]);
  // This is no address either. Null equals null, so `changeUrl` takes its short way, which still
  // clears the error.
  draft.changeUrl('words');
  expect(draft.state.hasAddressError).toBe(false);
});
