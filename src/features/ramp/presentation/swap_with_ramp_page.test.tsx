// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { FakeHttp, type FakeRequest } from '#/platform/http/fake_http';
import { sl } from '#/toolkit/locator';
import { RouteLocation } from '#/toolkit/navigation/route_location';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { RampReturn } from '../domain/ramp_return';
import SwapWithRampPage, { register } from './swap_with_ramp_page';

/**
 * Used both in the order's answer and in what MoonPay's page returns, so that the two match where
 * a test wants them to.
 */
const payee = '0x52908400098527886E0F7030069857D2E4169EE7';

let device: FakeDevice;
let router: Router;
let wallet: FakeLifecycleWallet;
/** What the proxy has made pages for. */
let orders: { readonly flow: string; readonly amount: string; readonly externalTransactionId: string }[];

/**
 * Moves the time on, lets lazy imports finish and then runs what these have scheduled without
 * delay. All of it happens inside act, so React has rendered before the next check.
 */
const pass = (ms = 0) =>
  act(async () => {
    await vi.advanceTimersByTimeAsync(ms);
    await vi.dynamicImportSettled(); // The rules for addresses come when they are first asked.
    await vi.advanceTimersByTimeAsync(0);
  });
/**
 * Takes the last element with the key, which is the one on top if several views have it. A missing
 * key makes getAllByTestId throw, so the body is there for the type only. Each tap settles before
 * the next.
 */
const tap = async (...keys: readonly string[]) => {
  for (const key of keys) {
    fireEvent.click(screen.getAllByTestId(key).at(-1) ?? document.body);
    await pass();
  }
};
const text = (key: string) => screen.queryByTestId(key)?.textContent;
/**
 * Leaves out the root route. Sheets are routes too and are listed by their names.
 */
const open = () => router.routes.slice(1).map(({ spec }) => spec.name);
const said = () => sl.get(snackBarsToken).current?.message;
const chooseMode = async (name: string) => {
  fireEvent.click(screen.getAllByRole('button', { name }).at(-1) ?? document.body);
  await pass();
};

/** It trades ether from 20 dollars and 0.01 ether on, and waits for the coins of each sale. */
function answer({ body, url }: FakeRequest): object {
  const { pathname } = new URL(url);
  if (pathname.endsWith('/config')) {
    const limits = { buy: { minFiat: 20, maxFiat: 3000 }, sell: { min: 0.01, max: 50 } };
    return {
      environment: 'production',
      fiat: 'usd',
      buyAllowed: true,
      sellAllowed: true,
      assets: { eth: limits },
    };
  }
  if (pathname.endsWith('/url')) {
    // Keeps what the form has sent, so that the answer about the order below can repeat its flow
    // and amount.
    orders.push(JSON.parse(body));
    return { url: 'https://buy.moonpay.invalid/', returnUrl: 'https://wallet.example/back' };
  }
  // The path ends in the id that the app gave the order. Without a match the spread adds nothing
  // and the state is 'processing'.
  const order = orders.find(({ externalTransactionId }) => pathname.endsWith(externalTransactionId));
  return {
    ...order,
    id: 'mp-1',
    state: order?.flow === 'sell' ? 'awaitingDeposit' : 'processing',
    cryptoCode: 'eth',
    cryptoAmount: order?.amount,
    deposit: { address: payee },
  };
}

async function openPage(mode: string): Promise<void> {
  // The mode reaches the page through this match. The path that is pushed below carries none.
  const match = { location: new RouteLocation(`/swap?mode=${mode}`), parameters: {}, extra: undefined };
  router = showPages({
    '/': () => null,
    '/swap': () => <SwapWithRampPage {...match} />,
    '/moonpay': () => null,
  });
  await act(async () => void router.push('/swap'));
  await pass();
}

/** MoonPay's page closes, with what it says or without. */
async function leaveMoonPay(said: Partial<RampReturn> | null): Promise<void> {
  // What the page says travels as query parameters, since RampReturn reads it from an address.
  const address = new URL('https://wallet.example/back');
  for (const [name, value] of Object.entries(said ?? {})) {
    address.searchParams.set(name, `${value}`);
  }
  // Null is passed on as it is and stands for a page that was closed without a word.
  await act(async () => router.pop(said && RampReturn.fromUri(address)));
  await pass();
}

beforeEach(async () => {
  vi.useFakeTimers();
  orders = [];
  const { clients } = new FakeHttp((request) => ({ body: JSON.stringify(answer(request)) }));
  device = createFakeDevice({ http: clients });
  await init(device);
  initPageServices();
  sl.registerOnce(register);
  wallet = FakeLifecycleWallet.opened(CoinType.ethereum);
  wallet.address = '0x1111111111111111111111111111111111111111';
  // Two ether, at 18 decimals: enough to sell 1, too little for 12.5.
  wallet.setBalance(2n * 10n ** 18n);
  sl.get(walletSessionManagerToken).begin('wallet', wallet);
  wallet.emit(SyncedSyncStatus.instance);
});
afterEach(async () => {
  // The views go first, while the services they use are still registered.
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  sl.get(snackBarsToken).clear();
  vi.useRealTimers();
  sl.reset();
});

test('what is typed is bought on MoonPay’s page, and when that is back the form is empty', async () => {
  await openPage('buy');
  // A purchase is typed in whole dollars, so the point is ignored and 2, 5, 0 make 250.
  await tap('keypad_2', 'keypad_5', 'keypad_dot', 'keypad_0');
  expect(text('ramp_amount_figure')).toBe('$250');
  await tap('ramp_continue');
  expect([open(), orders[0]?.amount]).toEqual([['/swap', '/moonpay'], '250']);
  await leaveMoonPay({ transactionId: 'mp-1' });
  expect([open(), text('ramp_amount_figure')]).toEqual([['/swap'], '$0']);
  expect(said()).toContain('The ETH arrives in this wallet');
});

test('the coins of a sale leave from a sheet that stays until they are gone', async () => {
  await openPage('sell');
  await tap('keypad_1', 'ramp_continue');
  // Address and amount equal those of the order, so the sheet can say that they match and needn't
  // ask the user to compare.
  await leaveMoonPay({ depositWalletAddress: payee, baseCurrencyAmount: '1' });
  expect(open()).toEqual(['/swap', 'Send to MoonPay']);
  expect(text('ramp_deposit_note')).toContain('The amount and address match');

  wallet.failNext('commit', new NetworkException('no route'));
  await tap('ramp_deposit_send');
  expect(text('ramp_deposit_failure')).toBe('No connection. Check your internet and try again.');
  const sending = wallet.holdNext('commit');
  await pass(1_000); // Until the failure has been read.
  await tap('ramp_deposit_send');
  // Going back is refused while the commit hangs, so the sheet is still there to show how it ends.
  await act(async () => void router.maybePop());
  expect(open()).toEqual(['/swap', 'Send to MoonPay']);
  sending.resolve();
  await pass();
  expect([open(), said()]).toEqual([['/swap'], 'Deposit sent. MoonPay pays out once it confirms.']);
});

test('an address that MoonPay’s page hasn’t confirmed is to be compared, and a closed sheet can be opened again', async () => {
  await openPage('sell');
  await tap('keypad_1', 'ramp_continue');
  await leaveMoonPay(null);
  await pass(100);
  // The focus is below the notice.
  const spoken = screen.getAllByRole('status').map(({ textContent }) => textContent);
  expect(spoken).toContain('Your ETH sale is waiting for your deposit.');
  // The banner and the list of orders lead to the same sheet. The second way also shows that
  // closing the sheet the first time has left the sale payable.
  for (const way of [
    ['ramp_banner_send_now'],
    ['ramp_orders_open', `ramp_send_now_${orders[0]?.externalTransactionId}`],
  ]) {
    await tap(...way);
    expect(open()).toEqual(['/swap', 'Send to MoonPay']);
    expect(text('ramp_deposit_note')).toContain('Compare it with the one in MoonPay');
    await act(async () => void router.maybePop());
    await pass(1000);
    // Closing the sheet gives the pending payment back to the wallet, so the next opening builds a
    // new one.
    expect(wallet.calls.at(-1)?.[0]).toBe('discard');
  }
});

test('swaps, purchases and sales stand side by side, and each stays as it was left', async () => {
  // An empty mode opens the swap view, which has no button for MoonPay.
  await openPage('');
  expect(screen.queryByTestId('ramp_continue')).toBeNull();
  await tap('keypad_7');
  await chooseMode('Buy');
  // Who presses keys goes on from there.
  expect(document.activeElement?.textContent).toBe('Buy');
  await tap('keypad_5');
  expect(text('ramp_amount_figure')).toBe('$5');
  await chooseMode('Swap');
  expect(text('swap_amount_figure')).toBe('7');
  await chooseMode('Buy');
  expect(text('ramp_amount_figure')).toBe('$5');
  // The 5 was typed for a purchase in dollars and isn't taken over as an amount of ether.
  await chooseMode('Sell');
  expect(text('ramp_amount_figure')).toBe('0');
});

test('a copied amount is pasted while the figure is held', async () => {
  await openPage('sell');
  device.clipboard.text = '12.50 ETH';
  // No pointerup follows, so the 600 ms below count as holding the figure.
  fireEvent.pointerDown(screen.getByTestId('ramp_amount_figure'), { isPrimary: true, button: 0 });
  await pass(600);
  // The ticker is dropped, and the final zero stays as it was copied.
  expect(text('ramp_amount_figure')).toBe('12.50');
  // 12.5 is within the sale limits of 0.01 to 50 but above the balance of 2, so the button names
  // the balance.
  expect(text('ramp_continue')).toBe('Not enough ETH');
  await tap('ramp_max');
  expect(text('ramp_continue')).toBe('Continue with MoonPay');
});
