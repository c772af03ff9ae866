// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { AssetRegistry, assetRegistryToken } from '#/core/assets/asset_registry';
import { AssetVisibilityService, assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { UserTokenStore, userTokenStoreToken } from '#/core/assets/user_token_store';
import { CoinType } from '#/core/coins/coin_type';
import { ImageCache, imageCacheToken } from '#/core/images/image_cache';
import { SessionEngineOps, walletEngineOpsToken } from '#/core/session/session_engine_ops';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances, getBalancesToken } from '#/core/wallet_data/get_balances';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import ManageAssetsPage from './manage_assets_page';

let device: FakeDevice;
let session: WalletSessionManager;
/**
 * Set by `open`, and replaced within a test when another wallet takes over.
 */
let wallet: FakeLifecycleWallet;
let router: Router;

// The page finds its services through the locator, so they are registered anew before each test.
// The stores and the visibility service share the device's preferences.
beforeEach(() => {
  device = createFakeDevice();
  session = new WalletSessionManager();
  const registry = new AssetRegistry(device.preferences);
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(imageCacheToken, new ImageCache(device));
  sl.registerSingleton(walletSessionManagerToken, session);
  sl.registerSingleton(walletEngineOpsToken, new SessionEngineOps(session));
  sl.registerSingleton(assetRegistryToken, registry);
  sl.registerSingleton(userTokenStoreToken, new UserTokenStore(device.preferences));
  sl.registerSingleton(assetVisibilityServiceToken, new AssetVisibilityService(device.preferences));
  // A factory, because there is no wallet yet at this point. It reads the variable when it is
  // called and so gives the wallet of that moment.
  sl.registerFactory(walletBaseToken, () => wallet);
  sl.registerFactory(getBalancesToken, () => new GetBalances(wallet, registry));
});
// The page is unmounted before the locator is emptied, so nothing on screen is left without its
// services.
afterEach(() => {
  cleanup();
  sl.reset();
});

async function open(coin: CoinType): Promise<void> {
  wallet = FakeLifecycleWallet.opened(coin);
  // The session has to be there before the page is shown. The empty `act` at the end lets the
  // first load finish.
  session.begin('first', wallet);
  router = showPages({ '/': () => <ManageAssetsPage /> });
  await act(async () => {});
}
/**
 * The callback is async, so `act` also waits for promises that the click sets off and that are
 * ready to settle.
 */
const tap = (name: string | RegExp) =>
  act(async () => void fireEvent.click(screen.getByRole('button', { name })));
/**
 * Searched for at each call, as the field exists only while the sheet is open.
 */
const field = () => screen.getByRole('textbox', { name: /address/ }) as HTMLInputElement;

test('a token that the user adds joins the list, switched on', async () => {
  await open(CoinType.ethereum);
  const address = '0x514910771af9ca656af840dff83e8264ecf986ca';
  wallet.tokens.set(address, { isToken: true, name: 'ChainLink', symbol: 'LINK', decimals: 18 });

  await tap('Add token');
  await act(async () => void fireEvent.change(field(), { target: { value: `eth: ${address}\n` } }));
  // Of the characters before the address only the `e` may be in one, and the line break at the end
  // is gone as well.
  expect(field().value).toBe(`e${address}`);
  // The paste replaces the typed text, stray `e` included, and the spaces around it don't keep the
  // lookup from finding the token.
  device.clipboard.text = ` ${address} `;
  await tap('Paste');
  await tap('Look up');
  // The card shortens the address to its first eight and last six characters, in the mixed case of
  // the normalized form.
  expect(screen.getByText('0x514910…F986CA')).toBeDefined();
  expect(screen.getByRole('status').textContent).toBe('ChainLink, LINK');
  const id = `ethereum:${address}`;
  // The list comes from the wallet's balances, so the token needs one before it is added. Zero is
  // enough to be listed.
  wallet.setBalance(0n, new Asset({ id, ticker: 'LINK', name: 'ChainLink', decimals: 18 }));
  // Each dot stands for one of the invisible isolate characters around the ticker.
  await tap(/Add .LINK./);
  // The sheet is a route of its own, so a single route means that it has closed.
  expect(router.routes).toHaveLength(1);
  expect(screen.getByRole('switch', { name: 'ChainLink' }).getAttribute('aria-checked')).toBe('true');
  // The coin is always shown on the home, so its switch can't be used.
  expect(screen.getByRole<HTMLButtonElement>('switch', { name: 'Ethereum' }).disabled).toBe(true);
});

test.each([
  ['an on-screen keyboard goes', 300],
  ['who has real keys stays in the field', 0],
])('after a search %s', async (_, keyboardHeight) => {
  await open(CoinType.ethereum);
  // The height is what tells the two cases apart: 300 stands for a keyboard on the screen, 0 for
  // none.
  device.viewMetrics.value = { ...device.viewMetrics.value, keyboardHeight };
  const search = screen.getByRole('textbox', { name: 'Search assets' });
  search.focus();
  fireEvent.keyDown(search, { key: 'Enter' });
  // Enter takes the focus away only when there is an on-screen keyboard to put away.
  expect(document.activeElement === search).toBe(keyboardHeight === 0);
});

test('the sheet goes with the wallet that it asks, and no other chain offers it', async () => {
  await open(CoinType.solana);
  await tap('Add token');
  expect(router.routes).toHaveLength(2);
  // Replaced before the new session begins, so that what is resolved because of it already gets
  // this wallet.
  wallet = FakeLifecycleWallet.opened(CoinType.zano);
  await act(async () => session.begin('second', wallet));
  // Only the page is left: the sheet has closed without a tap, and on Zano there is no button to
  // open it again.
  expect(router.routes).toHaveLength(1);
  expect(screen.queryByRole('button', { name: 'Add token' })).toBeNull();
});
