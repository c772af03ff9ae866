// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { initSampleAssets } from '#/features/history/testing/sample_activity';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { SampleHome } from '../../testing/sample_home';
import { showRouter } from '../../testing/show_router';
import { showIncomingPaymentSheet } from './show_incoming_payment_sheet';

const { zano, zcash } = CoinType;
/**
 * Set anew by show() in each test; the tests read them afterwards.
 */
let home: SampleHome;
let router: Router;
let isOpen: boolean;

// Unmounts before the locator is emptied, so that no component is still on the screen without its
// services.
afterEach(() => {
  cleanup();
  sl.reset();
});

/**
 * Two whole coins in the smallest unit, so a price of 10 makes $20.00. The changes come last and
 * win over the defaults.
 */
const payment = (coin: CoinType, changes: Partial<WalletTransfer> = {}) =>
  new WalletTransfer({
    txId: 'c0ffee',
    assetId: nativeAsset(coin).id,
    amount: 2n * 10n ** BigInt(coin.decimals),
    incoming: true,
    confirmations: 0,
    timestamp: new Date(),
    ...changes,
  });

/**
 * The home gets its transfer and prices before the sheet opens, because the sheet reads them on
 * its first render.
 */
async function show(coin: CoinType, transfer: WalletTransfer, hideAmounts = false): Promise<void> {
  initSampleAssets();
  home = new SampleHome(coin);
  home.change({
    recentTransfers: [transfer],
    usdPrices: new Map([
      [nativeAsset(coin).id, 10],
      [VerifiedAssets.tdUsd.id, 1],
    ]),
  });
  router = showRouter('/history/tx/:txId');
  isOpen = true;
  await act(async () => {
    // Not awaited, since the promise resolves only when the sheet closes and the test would hang
    // here. Its end is recorded in isOpen instead.
    void showIncomingPaymentSheet(router, { home, transfer, hideAmounts }).then(() => {
      isOpen = false;
    });
  });
}

/**
 * Null means that the element isn't there at all, which differs from an empty text.
 */
const text = (key: string) => screen.queryByTestId(key)?.textContent ?? null;
const change = (changes: Parameters<SampleHome['change']>[0]) => act(async () => home.change(changes));

test('the sheet follows its own payment, also when newer ones have taken its place in the list', async () => {
  const transfer = payment(zano);
  await show(zano, transfer);
  // Shares the transaction id but goes out. If the sheet took it by mistake, the count would be 9,
  // and with the token below 8.
  const spent = transfer.copyWith({ incoming: false, confirmations: 9 });
  const token = transfer.copyWith({ assetId: VerifiedAssets.tdUsd.id, confirmations: 8 });
  await change({ recentTransfers: [spent, token, transfer.copyWith({ confirmations: 3 })] });
  expect(text('incoming_payment_status')).toContain('3 of 10');
  // The payment has left the list, so its last known count must stay, while the price still
  // updates: 2 coins at 11 are $22.00.
  await change({ recentTransfers: [spent], usdPrices: new Map([[nativeAsset(zano).id, 11]]) });
  expect(text('incoming_payment_status')).toContain('3 of 10');
  expect(text('incoming_payment_details')).toBe('≈ $22.00');

  // The sheet closes with the transfer as its result, and only then is the page of the transaction
  // pushed.
  await act(async () => void fireEvent.click(screen.getByTestId('incoming_payment_view')));
  expect(isOpen).toBe(false);
  expect(`${router.location.value}`).toBe('/history/tx/c0ffee');
});

test('it goes with the wallet that got the payment', async () => {
  await show(zano, payment(zano));
  // Nobody presses a button here: the end of the home's state holder alone must close the sheet.
  await act(async () => home.close());
  expect(isOpen).toBe(false);
});

// The public payment has both a value and a label. The stablecoin has neither, so the line of
// details is missing and not just empty.
test.each([
  ['a public payment', zcash, { privacy: 'transparent' }, '≈ $20.00 Transparent (public)'],
  ['a dollar', zano, { assetId: VerifiedAssets.tdUsd.id }, null],
] as const)('%s: what is known beside the amount', async (_, coin, changes, details) => {
  await show(coin, payment(coin, changes));
  expect(text('incoming_payment_details')).toBe(details);
});

test('hidden amounts stay hidden', async () => {
  // The price is known here, so the missing details come from the hiding alone.
  await show(zano, payment(zano), true);
  expect(document.body.textContent).toContain('+•••• ZANO');
  expect(text('incoming_payment_details')).toBeNull();
});

test('a note that is no text is left out, and a payment without an id has no page', async () => {
  // The comment holds only replacement characters between spaces, which leaves no note to show.
  // The missing id takes away the link to the transaction.
  await show(zano, payment(zano, { txId: '', comment: ' \uFFFD\uFFFD ' }));
  expect([text('incoming_payment_note'), text('incoming_payment_view')]).toEqual([null, null]);
});
