// @vitest-environment happy-dom
import { act, cleanup, configure, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { PendingSwitch } from '#/core/session/pending_switch';
import { type WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { FailedSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { takeEarlyDigits } from '#/toolkit/navigation/early_digits';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import WalletHomePage, { register } from './wallet_home_page';

const { bitcoin, monero, zcash } = CoinType;

/**
 * These are made anew for each test. `router` is set by `open`, so a test must call that first.
 */
let device: FakeDevice;
let session: WalletSessionManager;
let router: Router;

beforeEach(async () => {
  // The elements of the app are marked with `data-key`, so the queries by test id look there.
  configure({ testIdAttribute: 'data-key' });
  // Faked before the services are set up, so that timers they start can be moved by `pass` too.
  vi.useFakeTimers();
  device = createFakeDevice();
  await init(device);
  sl.registerOnce(initPageServices);
  sl.registerOnce(register);
  session = sl.get(walletSessionManagerToken);
});
afterEach(async () => {
  // Unmounts while the services are still registered; the locator is reset last, after the state
  // holders have closed.
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  vi.useRealTimers();
  sl.reset();
});

/**
 * Moves the time, lets dynamic imports such as that of the sheets finish, then gives a last turn
 * to what these have started. All of it is within `act`, so that React has applied its updates
 * before the test goes on.
 */
const pass = (ms = 0) =>
  act(async () => {
    await vi.advanceTimersByTimeAsync(ms);
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(0);
  });
const view = (key: string) => screen.queryByTestId(key);
/**
 * Unlike `view`, which gives null, `getByTestId` throws, so a tap on something that isn't there
 * fails the test.
 */
const tap = async (key: string) => {
  fireEvent.click(screen.getByTestId(key));
  await pass();
};

/** The home of a synced wallet that holds nothing. */
async function open(coin: CoinType): Promise<FakeLifecycleWallet> {
  const wallet = FakeLifecycleWallet.opened(coin);
  wallet.emit(SyncedSyncStatus.instance);
  // The tests rely on this form of id: `bitcoin_1` is the wallet opened here, and another number
  // is a wallet never seen before.
  const id = `${coin.name}_1`;
  await sl
    .get(walletRegistryToken)
    .add({ id, coin, displayName: 'Savings', createdAt: 1, backupConfirmed: false });
  await sl.get(activeWalletStoreToken).write(id);
  // The session has begun before the pages are shown, so the first render finds an open wallet and
  // no pending switch.
  session.begin(id, wallet, { unlockedWith: 'pin' });
  // Plain pages that can cover the home. The input gives a test something to focus, as if the user
  // were typing.
  router = showPages({
    '/': () => <WalletHomePage />,
    '/receive': () => <p>Receive</p>,
    '/send': () => <input />,
  });
  await pass();
  return wallet;
}

/**
 * Built from fixed values, so two calls with the same id are equal by value, and a payment listed
 * again isn't a new one. Its 5 units are 0.00000005 BTC at eight decimals.
 */
const payment = (txId: string) =>
  new WalletTransfer({
    txId,
    assetId: nativeAsset(bitcoin).id,
    amount: 5n,
    incoming: true,
    confirmations: 0,
    timestamp: new Date(0),
  });

test('each payment sounds and is shown, and only then comes the question for a backup', async () => {
  const wallet = await open(bitcoin);
  // Set together with the transfer before any time passes, so funds and payment are both there for
  // the next read, and the question for a backup competes with the payment's sheet.
  wallet.setBalance(5n);
  wallet.transfers = [payment('first')];
  await pass(15_000);
  // Said with the sheet's name.
  expect(view('incoming_payment_amount')?.closest('[role=dialog]')?.getAttribute('aria-description')).toBe(
    '+0.00000005 BTC',
  );
  await pass(15_000);
  // Fifteen more seconds with the sheet open bring neither a second sound nor the question, which
  // waits for the sheet to close.
  expect([device.audio.played.length, view('backup_prompt_title')]).toEqual([1, null]);
  await tap('incoming_payment_done');
  await pass(500);
  expect(view('backup_prompt_title')).not.toBeNull();
  await tap('backup_prompt_close');

  // The first payment is listed again, yet the count of sounds goes from one to two and not to
  // three.
  wallet.transfers = [payment('second'), payment('first')];
  await pass(15_000);
  expect(device.audio.played).toEqual(['sounds/received.mp3', 'sounds/received.mp3']);
  await tap('incoming_payment_done');
  // Just the home is left, so the second payment hasn't brought the question for a backup again.
  expect(router.routes).toHaveLength(1);
});

test('a payment is shown when nobody types any more, without the amounts that were hidden meanwhile', async () => {
  const wallet = await open(bitcoin);
  void router.push('/send');
  await pass(500);
  // The focus in a text box holds the sheet back, but not the sound: one has been played and no
  // amount is shown.
  screen.getByRole('textbox').focus();
  wallet.setBalance(5n);
  wallet.transfers = [payment('first')];
  await pass(15_000);
  expect([device.audio.played.length, view('incoming_payment_amount')]).toEqual([1, null]);
  // The home stays mounted beneath the send page, so its button can still be clicked. The amounts
  // become hidden after the payment has arrived and before its sheet opens.
  await tap('home_toggle_amounts');
  // A press without a release must not count as a finger that is still down, or the sheet would
  // wait for good.
  fireEvent.pointerDown(document.body, { button: 2 }); // The browser's menu takes its release.
  screen.getByRole('textbox').blur();
  await pass(500);
  expect(view('incoming_payment_amount')?.textContent).toBe('+•••• BTC');
});

test('the question for a backup waits until the user comes back from the page where the money was awaited', async () => {
  const wallet = await open(bitcoin);
  void router.push('/receive');
  await pass(500);
  wallet.setBalance(5n);
  wallet.transfers = [payment('first')];
  await pass(15_000);
  await tap('incoming_payment_done');
  // The payment has been dismissed and there are funds, but the receive page is in front, so the
  // question doesn't come however long it takes.
  await pass(15_000);
  expect(view('backup_prompt_title')).toBeNull();
  // Brings `/` back to the front, which schedules the question anew.
  router.pop();
  await pass(3_500);
  expect(view('backup_prompt_title')).not.toBeNull();
});

test('a shield is confirmed, sent and told once', async () => {
  const wallet = await open(zcash);
  wallet.pools.set('transparent', 150_000n);
  await pass(15_000);
  await tap('home_shield_now');
  // Emptied before the confirmation, so the read after it finds nothing left to shield and the
  // card goes away.
  wallet.pools.clear();
  await tap('shield_confirm_send');
  // The pool held 150,000 units, which are 0.0015 ZEC at eight decimals. The amount told is
  // 149,000 units, so 1,000 less than the pool.
  const told = 'Shielding 0.00149 ZEC — it shows as shielded once confirmed.';
  expect(sl.get(snackBarsToken).current?.message).toBe(told);
  expect(view('home_shield_card')).toBeNull();
  // Takes the message away, so that one said again within the next 15 seconds would be noticed.
  sl.get(snackBarsToken).clear();
  await pass(15_000);
  expect(sl.get(snackBarsToken).current).toBeNull();
});

test('a wallet that is renamed has its new name at once', async () => {
  await open(bitcoin);
  await pass(5_000);
  expect(view('home_sync_chip')?.textContent).toBe('Savings');
  // Changes the registry alone, and no timer is moved before the next check, so the name can't
  // have come through a new read of the wallet.
  await act(() => sl.get(walletRegistryToken).rename('bitcoin_1', 'Holidays'));
  expect(view('home_sync_chip')?.textContent).toBe('Holidays');
});

test('a wallet that does not open can be tried again', async () => {
  // Kept before the spy replaces it, so that the second attempt can run the real method after the
  // first has been rejected.
  const begin = FakeLifecycleWallet.prototype.open;
  vi.spyOn(FakeLifecycleWallet.prototype, 'open')
    .mockRejectedValueOnce(new Error('no file'))
    .mockImplementation(begin);
  await open(bitcoin);
  expect(screen.getByText("Couldn't load your wallet")).toBeDefined();
  fireEvent.click(screen.getByText('Retry'));
  await pass();
  expect(view('home_assets')).not.toBeNull();
});

test('another wallet shows at once what is known of it, and its own home begins anew', async () => {
  await open(bitcoin);
  await tap('home_toggle_amounts');
  expect(view('home_total_balance')?.textContent).toBe('••••••');
  // Announces the switch without beginning a session, so the former wallet is still the open one
  // while another is pending.
  const choose = (coin: CoinType) =>
    act(async () => session.beginPendingSwitch(new PendingSwitch({ walletId: `${coin.name}_1`, coin })));
  // A switch to the wallet that is already open leaves its home in place, without the label of an
  // opening one.
  await choose(bitcoin);
  expect(view('home_sync_chip')?.textContent).not.toBe('Opening wallet…');
  await choose(monero);
  expect(view('home_sync_chip')?.textContent).toBe('Opening wallet…');
  // Nothing is known of this wallet yet, which shows as a dash and not as a zero.
  expect(view('home_assets')?.textContent?.trim()).toBe('Monero–');
  await act(async () => session.begin('bitcoin_1', FakeLifecycleWallet.opened(bitcoin)));
  await act(async () => session.endPendingSwitch('monero_1'));
  // The amounts were hidden for `bitcoin_1`. When `monero_1` became the one shown,
  // `useHiddenAmounts` forgot that, so they are visible on the return.
  expect(view('home_total_balance')?.textContent).not.toBe('••••••');
});

test('what is tapped while a wallet opens is done once it is open, and never by another one', async () => {
  await open(bitcoin);
  // The switch is for `monero_1` each time, while `opened` says whose session then begins.
  const tapBeforeOpening = async (opened: CoinType) => {
    await act(async () =>
      session.beginPendingSwitch(new PendingSwitch({ walletId: 'monero_1', coin: monero })),
    );
    await tap('home_receive');
    fireEvent.keyDown(document.body, { key: '7' });
    await pass(5_000);
    // Five seconds after the tap no page has opened: it is held and not carried out.
    expect(router.routes).toHaveLength(1);
    await act(async () => session.begin(`${opened.name}_1`, FakeLifecycleWallet.opened(opened)));
    await act(async () => session.endPendingSwitch('monero_1'));
    await pass();
    return router.location.value?.path;
  };
  // The tap belongs to `monero_1` but `bitcoin_1` has opened, so the ids differ and the tap is
  // dropped. In the next call they match, and the receive page opens.
  expect(await tapBeforeOpening(bitcoin)).toBe('/');
  expect(await tapBeforeOpening(monero)).toBe('/receive');
  // Each of the two calls typed a 7, but one is found: the digit from the round whose tap was
  // dropped doesn't reach a later page.
  expect(takeEarlyDigits().map(({ key }) => key)).toEqual(['7']); // A keypad there would get it.
  router.pop();
  // A second session of the same wallet makes a new home. The tap was cleared when it ran, so it
  // doesn't open the receive page again.
  await act(async () => session.begin('monero_1', FakeLifecycleWallet.opened(monero)));
  await pass();
  expect(router.location.value?.path).toBe('/');
});

test('hidden amounts stay hidden while the wallet reopens by itself, and after that', async () => {
  const wallet = await open(bitcoin);
  // 5 BTC at eight decimals, the text that `isHidden` looks for.
  wallet.setBalance(500_000_000n);
  await pass(15_000);
  await tap('home_toggle_amounts');
  // Searches the markup of the whole page, so an amount that leaks into the header, a card or an
  // attribute is noticed as well.
  const isHidden = () => !document.body.innerHTML.includes('5 BTC');
  expect(isHidden()).toBe(true);

  // The pending switch names the same wallet before the session is cleared. The id shown therefore
  // stays `bitcoin_1`, and the amounts stay hidden although no wallet is open.
  await act(async () => {
    session.beginPendingSwitch(new PendingSwitch({ walletId: 'bitcoin_1', coin: bitcoin }));
    session.clearForSwitch();
  });
  expect([view('home_assets')?.textContent, isHidden()]).toEqual(['Bitcoin•••• BTC', true]);
  const reopened = FakeLifecycleWallet.opened(bitcoin);
  reopened.setBalance(500_000_000n);
  await act(async () => session.begin('bitcoin_1', reopened));
  // Time for the reopened wallet to be read, so that it is its new balance that must stay hidden
  // and not just the remembered one.
  await pass(15_000);
  expect([view('home_assets')?.textContent, isHidden()]).toEqual(['Bitcoin•••• BTC', true]);
  await tap('home_toggle_amounts');
  expect(isHidden()).toBe(false);
});

test('the wallet is read anew once for each return of the network, and not for its loss', async () => {
  const wallet = await open(bitcoin);
  // Counts the reads that follow a change. Three seconds suffice for the one that a return starts,
  // and the zeros show that none comes by itself in that time.
  const reads = async (change: () => void) => {
    const before = wallet.calls.length;
    await act(async () => change());
    await pass(3_000);
    return wallet.calls.slice(before).filter(([name]) => name === 'getBalances').length;
  };
  expect(await reads(() => device.connectivity.change('none'))).toBe(0);
  expect(view('offline_banner')).not.toBeNull();
  expect(await reads(() => device.connectivity.change('wifi'))).toBe(1);
  // From one network to another the device has never been offline in between, so nothing is read.
  expect(await reads(() => device.connectivity.change('mobile'))).toBe(0);
  expect(view('offline_banner')).toBeNull();
});

test('without an answer a wallet shows what it held last, and no zeros when nobody has ever read it', async () => {
  await open(bitcoin);
  // Gives the first wallet time to be read, so that its figures can be shown later without an
  // answer.
  await pass(60_000);
  const shownBy = async (walletId: string) => {
    const wallet = FakeLifecycleWallet.opened(bitcoin);
    // With a failed sync and a rejected read nothing live can reach the home, and what it shows
    // must have been kept from before.
    wallet.emit(new FailedSyncStatus());
    vi.spyOn(wallet, 'getBalances').mockRejectedValue(new NetworkException('no route'));
    await act(async () => session.begin(walletId, wallet));
    await pass();
    const banner = view('node_banner')?.textContent;
    return [view('home_assets')?.textContent?.trim(), banner?.includes('Showing balances from')];
  };
  // `bitcoin_1` was read above and shows its kept zero with the time of it. `bitcoin_2` has never
  // been read, so it gets a dash, and the banner names no time.
  expect(await shownBy('bitcoin_1')).toEqual(['Bitcoin0 BTC', true]);
  expect(await shownBy('bitcoin_2')).toEqual(['Bitcoin–', false]);
});
