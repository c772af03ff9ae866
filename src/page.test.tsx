/*
 * Checks how `page` loads a feature's code, registers its services and draws it, using a stub
 * module whose component reads a note from the locator. Each test starts on a locator filled by
 * `init` over a fake device and ends with a reset, so no registration reaches the next one. The
 * `load` mock is shared by the tests, which is why its calls are cleared as well.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from './core/coins/coin_type';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { walletBaseToken } from './core/wallet/lifecycle_wallet';
import { FakeLifecycleWallet } from './core/wallet/testing/fake_lifecycle_wallet';
import { init } from './injection_container';
import { page } from './page';
import { createFakeDevice } from './platform/fake_device';
import { sl, token } from './toolkit/locator';
import { RouteLocation } from './toolkit/navigation/route_location';

const noteToken = token<string>('Note');
const register = () => sl.registerSingleton(noteToken, 'a note');
const load = vi.fn(async () => ({
  default: ({ location }: { location: RouteLocation }) => `${sl.get(noteToken)} at ${location}`,
  register,
}));
const matchOf = (location: string) => ({
  location: new RouteLocation(location),
  parameters: {},
  extra: null,
});

beforeEach(() => init(createFakeDevice()));
afterEach(() => {
  load.mockClear();
  sl.reset();
});

test('two pages of a feature register its services once, and come without a wait the next time', async () => {
  const [list, detail] = [page('/notes', 'notes', load), page('/notes/:id', 'note', load)];
  const draw = async (from: typeof list, location: string) =>
    renderToStaticMarkup(await from.build(matchOf(location)));
  expect(await draw(list, '/notes')).toBe('a note at /notes');
  expect(await draw(detail, '/notes/7')).toBe('a note at /notes/7');
  // The query makes this a new location, yet `list` already holds its code, so the element itself
  // comes back.
  expect(list.build(matchOf('/notes?all=1'))).not.toBeInstanceOf(Promise);
  // One load for `list` and one for `detail`, since each page keeps its own code; the third build
  // added none.
  expect(load).toHaveBeenCalledTimes(2);
});

test('a page that was fetched early has registered nothing yet', async () => {
  const notes = page('/notes', 'notes', load);
  notes.prefetch();
  await vi.waitFor(() => expect(load.mock.settledResults[0]?.type).toBe('fulfilled'));
  // `load` has settled, but the page keeps its code only once the import of `page_services` is
  // there too.
  await vi.dynamicImportSettled();
  expect(sl.isRegistered(noteToken)).toBe(false);
  expect(notes.build(matchOf('/notes'))).not.toBeInstanceOf(Promise);
  expect(sl.isRegistered(noteToken)).toBe(true);
});

test('pages get the wallet that is open when they ask', async () => {
  await page('/notes', 'notes', load).build(matchOf('/notes'));
  expect(() => sl.get(walletBaseToken)).toThrow('No active wallet session');
  // The second round begins a session over the first without registering anything again, so the
  // lookup has to follow the session.
  for (const coin of [CoinType.zano, CoinType.monero]) {
    const wallet = FakeLifecycleWallet.opened(coin);
    sl.get(walletSessionManagerToken).begin(coin.name, wallet);
    expect(sl.get(walletBaseToken)).toBe(wallet);
  }
});
