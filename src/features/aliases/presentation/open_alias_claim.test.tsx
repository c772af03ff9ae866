// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AliasBannerStore } from '#/core/aliases/alias_banner_store';
import { CoinType } from '#/core/coins/coin_type';
import { WalletException } from '#/core/error/exceptions';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetReceiveAddress, getReceiveAddressToken } from '#/core/wallet_data/get_receive_address';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { AliasController, aliasControllerToken } from './alias_controller';
import { openAliasClaim } from './open_alias_claim';

/**
 * Stands in for the alias service. By default the wallet has no aliases, so the page goes on to a
 * claim; a test that needs another answer queues it for one call.
 */
const aliases = {
  resolveAlias: vi.fn(),
  getAliasReward: vi.fn(),
  getMyAliases: vi.fn(async (): Promise<readonly string[]> => []),
  registerAlias: vi.fn(),
  rememberedAliases: () => null,
  unclearAlias: null,
};

let wallet: FakeLifecycleWallet;
let snackBars: SnackBars;
let router: Router;
let controller: AliasController;

// On a busy machine it takes longer than the tests wait for a view.
beforeAll(() => import('./alias_claim_page'));
// Builds a new wallet, session and controller for each test. The session must have begun before a
// payment is made from it.
beforeEach(() => {
  wallet = FakeLifecycleWallet.opened(CoinType.zano);
  snackBars = new SnackBars();
  const banners = new AliasBannerStore(new FakePreferences());
  const sessions = new WalletSessionManager();
  sessions.begin('first', wallet);
  controller = new AliasController({
    aliases,
    banners,
    newPayment: () => newPayment(sessions),
    walletId: 'first',
  });
  sl.registerSingleton(deviceToken, createFakeDevice());
  sl.registerSingleton(snackBarsToken, snackBars);
  sl.registerFactory(getReceiveAddressToken, () => new GetReceiveAddress(wallet));
  // Gives out the one controller the test holds, so that a test can see whether openAliasClaim
  // closed it.
  sl.registerFactory(aliasControllerToken, () => controller);
  // One empty page lies at the bottom, so a count of one route means that no claim page is open.
  router = showPages({ '/': () => null });
});
// The views go first, while the controller and the services they use are still there.
afterEach(() => {
  cleanup();
  controller.close();
  snackBars.clear();
  sl.reset();
  vi.resetAllMocks();
});

// The failed address becomes an empty string, for which openAliasClaim shows a message instead of
// a page. No controller was given, so it closes the one it took from the locator.
test('without an address there is no page, only a sentence', async () => {
  wallet.failNext('getAddress', new WalletException('not known yet'));
  await openAliasClaim(router);
  expect([router.routes.length, snackBars.current?.message]).toEqual([1, "Couldn't load your address"]);
  expect(controller.isClosed).toBe(true);
});

// Both calls note the bottom page as the top one and then wait for the address. The first to go on
// pushes its page; the other finds a different page on top and returns.
test('two taps open one page', async () => {
  const opening = [openAliasClaim(router, controller), openAliasClaim(router, controller)];
  await screen.findByText('Claim your alias');
  expect(router.routes.map(({ spec }) => spec.name)).toEqual(['/', 'aliases']);
  // The call that pushed the page resolves only when that page is gone.
  router.maybePop();
  await Promise.all(opening);
});

// Nobody pops the page here: closing the controller has to remove it, or the wait for opening
// would never end.
test('the page goes with the wallet whose controller it was given', async () => {
  const opening = openAliasClaim(router, controller);
  await screen.findByText('Claim your alias');
  controller.close();
  await opening;
  expect(router.routes).toHaveLength(1);
});

test('a wallet without an alias goes straight to a claim, which ends with the page', async () => {
  // Held back so that the spinner can be seen before the answer comes.
  const answer = Promise.withResolvers<readonly string[]>();
  aliases.getMyAliases.mockReturnValueOnce(answer.promise);
  const opening = openAliasClaim(router, controller);
  await screen.findByRole('progressbar');
  answer.resolve([]);
  fireEvent.change(await screen.findByLabelText('Alias'), { target: { value: '@Al-ice7' } });
  await screen.findByText('Use lowercase a-z and 0-9 only.');
  expect(screen.getByLabelText<HTMLInputElement>('Alias').value).toBe('al-ice7');
  router.maybePop();
  await opening;
  // Closing the page ends the flow through done, yet a controller that was given stays open for
  // its owner.
  expect([controller.state.flow, controller.isClosed]).toEqual(['none', false]);
  screen.getByText('Claim your alias'); // The page can still be seen while it goes.
});

// Of three aliases the first stands apart from the list, which leaves two items and the title '2
// more aliases'.
test('a wallet with aliases shows them', async () => {
  aliases.getMyAliases.mockResolvedValueOnce(['alice7', 'bobby1', 'carol1']);
  const opening = openAliasClaim(router, controller);
  await screen.findByText('2 more aliases');
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    '@bobby1',
    '@carol1',
  ]);
  fireEvent.click(screen.getByRole('button', { name: 'Done' }));
  await opening;
});
