// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AliasBannerStore, aliasBannerStoreToken } from '#/core/aliases/alias_banner_store';
import { type AliasService, aliasServiceToken } from '#/core/aliases/alias_service';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { AssetVisibilityService, assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { CoinType } from '#/core/coins/coin_type';
import { HapticsController, hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { type PriceService, priceServiceToken } from '#/core/prices/price_service';
import { PendingSwitch } from '#/core/session/pending_switch';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances, getBalancesToken } from '#/core/wallet_data/get_balances';
import { GetReceiveAddress, getReceiveAddressToken } from '#/core/wallet_data/get_receive_address';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { initReceiveDependencies } from '../injection_container';
import ReceivePage from './receive_page';

/**
 * Made anew for each test. The helpers and the fakes below read both when they are called.
 */
let device: FakeDevice;
let session: WalletSessionManager;

beforeEach(() => {
  // Fake timers are in place before the services are made, so that timers started by those can be
  // stepped through too.
  vi.useFakeTimers();
  device = createFakeDevice();
  session = new WalletSessionManager();
  // Looks at the session on each call, so it follows a switch of wallets. The Zano wallet stands
  // in while no session is open.
  const wallet = () => session.wallet ?? FakeLifecycleWallet.opened(CoinType.zano);
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(walletSessionManagerToken, session);
  sl.registerSingleton(snackBarsToken, new SnackBars());
  sl.registerSingleton(hapticsControllerToken, new HapticsController(device.preferences, device));
  sl.registerSingleton(assetVisibilityServiceToken, new AssetVisibilityService(device.preferences));
  // The cast lets one method do for the whole service. Without prices, typed amounts stay in the
  // unit of the asset.
  sl.registerSingleton(priceServiceToken, {
    usdPrices: async () => new Map(),
  } as Partial<PriceService> as PriceService);
  // Only a Zano session has an alias, which lets the last test tell whether one was carried over
  // to another wallet.
  sl.registerSingleton(aliasServiceToken, {
    rememberedAliases: () => null,
    getMyAliases: async () => (session.wallet?.coin === CoinType.zano ? ['alice'] : []),
  } as Partial<AliasService> as AliasService);
  sl.registerSingleton(aliasBannerStoreToken, new AliasBannerStore(device.preferences));
  // Factories, because a singleton would go on serving the wallet of the first session after a
  // switch.
  sl.registerFactory(walletBaseToken, wallet);
  sl.registerFactory(getReceiveAddressToken, () => new GetReceiveAddress(wallet()));
  sl.registerFactory(
    getBalancesToken,
    () => new GetBalances(wallet(), new AssetRegistry(device.preferences)),
  );
  initReceiveDependencies();
});
afterEach(() => {
  // The pages unmount while the locator is still filled, so whatever they look up on the way out
  // is there.
  cleanup();
  sl.reset();
  vi.useRealTimers();
});

async function open(coin: CoinType): Promise<void> {
  // The session begins before the page is shown, so the first render already has a wallet. The
  // wait then lets the address and alias requests settle.
  session.begin('first', FakeLifecycleWallet.opened(coin));
  showPages({ '/': () => <ReceivePage /> });
  await wait(0);
}
/**
 * Runs the timers that fall due and the promises between them inside act, so React has rendered
 * the outcome when it resolves. Zero milliseconds are enough to settle promises.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const button = (name: string) => screen.getByRole('button', { name });
async function tap(name: string): Promise<void> {
  fireEvent.click(button(name));
  await wait(0);
}
/**
 * Replaces the whole text in one change and not key by key, so a formatter sees the full string at
 * once.
 */
const type = (field: string, value: string) =>
  fireEvent.change(screen.getByRole('textbox', { name: field }), { target: { value } });

test('"Copied" stays until a moment after the last copy, and never shows for one that failed', async () => {
  await open(CoinType.monero);
  // Only the first write fails; the second tap reaches the fake clipboard.
  vi.spyOn(device.clipboard, 'writeText').mockRejectedValueOnce(new Error('no focus'));
  await tap('Copy');
  expect(button('Copy')).toBeTruthy();

  await tap('Copy');
  expect(device.clipboard.text).toBe('monero-address');
  await wait(1_000);
  // Copying again after 1,000 ms has to restart the time. The label is still there 1,600 ms after
  // this tap, which is 2,600 ms after the first copy, and is gone at 1,800 ms. A timer left from
  // the first copy would have ended it sooner.
  await tap('Copied');
  await wait(1_600);
  expect(button('Copied')).toBeTruthy();
  await wait(200);
  expect(button('Copy')).toBeTruthy();
});

test('a request is handed out in place of the address, until it is cleared', async () => {
  await open(CoinType.zano);
  await tap('Add amount Optional');
  // The field drops the "x", so the link carries 2.5.
  type('Amount', '2.5x');
  await tap('Copy link');
  const request = { address: 'zano-address', amount: '2.5' };
  expect(parsePaymentRequest(device.clipboard.text ?? '')).toMatchObject(request);
  await tap('Clear');
  expect(button('Add amount Optional')).toBeTruthy();
  // With the amount cleared, the bare address is shared and no longer a link.
  await tap('Share');
  expect(device.shareSheet.requests).toMatchObject([
    { text: 'zano-address', subject: 'My Rivevir Ovuvor address' },
  ]);
});

test('a memo takes what a transaction can carry, and says so', async () => {
  await open(CoinType.zcash);
  await tap('Add amount Optional');
  const field = screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Memo for the payer' });
  // A Zcash memo holds 512 bytes and "é" takes two in UTF-8, so 256 of them fit and the 257th is
  // cut.
  type('Memo for the payer', 'é'.repeat(257));
  expect(field.value).toBe('é'.repeat(256));
  expect(screen.getByText("That's as long as a memo can be.")).toBeTruthy();
  // This edit is taken whole, so the message goes away again.
  type('Memo for the payer', 'é'.repeat(255));
  expect(screen.queryByText("That's as long as a memo can be.")).toBeNull();
});

test('another wallet starts with an empty request and without the alias of the first', async () => {
  await open(CoinType.zano);
  expect(screen.getByText('@alice')).toBeTruthy();
  await tap('Add amount Optional');
  type('Amount', '2.5');
  // During the switch there is no open wallet, so the first wallet's page has to make way before
  // the second session begins.
  act(() => session.beginPendingSwitch(new PendingSwitch({ walletId: 'second', coin: CoinType.bitcoin })));
  expect(screen.getByText('No wallet selected')).toBeTruthy();
  act(() => session.begin('second', FakeLifecycleWallet.opened(CoinType.bitcoin)));
  await wait(0);
  expect(screen.queryByText('@alice')).toBeNull();
  await tap('Copy');
  // The bare address shows that the 2.5 typed for the first wallet is gone.
  expect(device.clipboard.text).toBe('bitcoin-address');
});
