// @vitest-environment happy-dom

import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { showRouter } from '#/features/home/testing/show_router';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { tap } from '#/toolkit/navigation/testing/tap';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { ReceiptShield, receiptShieldToken } from './receipt_shield';
import { ShieldReceiptCard } from './shield_receipt_card';

const { bitcoin, zcash } = CoinType;

/**
 * The wallet and the router are set by open, the other two before each test. A test therefore
 * calls open before it touches the wallet or the routes.
 */
let wallet: FakeLifecycleWallet;
let sessions: WalletSessionManager;
let snackBars: SnackBars;
let router: Router;

beforeEach(() => {
  sessions = new WalletSessionManager();
  snackBars = new SnackBars();
  sl.registerSingleton(snackBarsToken, snackBars);
  // A factory, so that the payment is made when the card asks for its cubit. By then open has
  // begun the session.
  sl.registerFactory(receiptShieldToken, () => new ReceiptShield(newPayment(sessions)));
});
// The card is unmounted first, while the services it was built with are still registered.
afterEach(() => {
  cleanup();
  sl.reset();
});

interface Receipt extends Partial<WalletTransfer> {
  readonly coin?: CoinType;
  readonly funds?: bigint;
}

/**
 * Shows the card for an incoming, transparent payment in a wallet with 200,000 units of
 * transparent funds, unless told otherwise. The transfer's own amount of 1 has no part in the
 * offer: the wallet's balance decides.
 */
async function open({ coin = zcash, funds = 200_000n, ...changes }: Receipt = {}): Promise<void> {
  wallet = FakeLifecycleWallet.opened(coin);
  wallet.pools = new Map([['transparent', funds]]);
  // The session has to begin before the card is pushed, since the cubit takes its payment from it.
  sessions.begin('wallet', wallet);
  const transfer = new WalletTransfer({
    txId: 'c0ffee',
    assetId: nativeAsset(coin).id,
    amount: 1n,
    incoming: true,
    confirmations: 1,
    timestamp: new Date(),
    privacy: 'transparent',
    ...changes,
  });
  router = showRouter();
  await act(async () => void router.pushPage('receipt', () => <ShieldReceiptCard transfer={transfer} />));
}

/**
 * Gives null instead of throwing when the button is absent, so that a test can check for that.
 */
const button = () => screen.queryByTestId<HTMLButtonElement>('tx_detail_shield');
/**
 * The calls that end a staged shield, in their order. Each shield in these tests should leave
 * exactly one.
 */
const endings = () =>
  wallet.calls.map(([name]) => name).filter((name) => name === 'commit' || name === 'discard');

// The minimum of 100,000 is tried from both sides. The last three rows keep the default of
// 200,000, so it is the privacy, the direction or the coin that hides the button there, not the
// balance.
test.each([
  ['just enough', { funds: 100_000n }, true],
  ['partly public', { privacy: 'mixed' }, true],
  ['too little', { funds: 99_999n }, false],
  ['private', { privacy: 'shielded' }, false],
  ['sent', { incoming: false }, false],
  ['no shielded pools', { coin: bitcoin }, false],
] as const)('a shield is offered where it makes something private: %s', async (_, receipt, isOffered) => {
  await open(receipt);
  expect(button() !== null).toBe(isOffered);
});

test('a shield that was sent is told, and no other one is offered', async () => {
  await open();
  await tap('tx_detail_shield');
  // The question is open and nothing has been sent, yet the button is already held.
  expect(button()?.disabled).toBe(true);
  await tap('shield_confirm_send');
  expect(endings()).toEqual(['commit']);
  // 0.00199 ZEC is 199,000 units, 1,000 less than the funds: the message tells the staged amount,
  // not the balance.
  expect(snackBars.current?.message).toBe('Shielding 0.00199 ZEC — it shows as shielded once confirmed.');
  expect(button()).toBeNull();
});

test('the funds are free again when the user declines', async () => {
  await open();
  await tap('tx_detail_shield');
  await tap('shield_confirm_cancel');
  expect(endings()).toEqual(['discard']);
  expect([button()?.disabled, snackBars.current]).toEqual([false, null]);
});

test('they are free again when the page goes while the shield is built', async () => {
  await open();
  // Keeps the staging pending until resolve is called, so that the page can go in between.
  const staging = wallet.holdNext('stageShield');
  await tap('tx_detail_shield');
  await act(async () => router.pop());
  await act(async () => staging.resolve());
  expect(endings()).toEqual(['discard']);
  // Only the first route is left: no question came up for a page that had gone.
  expect(router.routes).toHaveLength(1);
});

test('a shield that is ready while somebody writes a note takes no keys from it', async () => {
  await open();
  const staging = wallet.holdNext('stageShield');
  await tap('tx_detail_shield');
  // Stands in for a note field: an input outside the card that has the focus.
  const note = document.body.appendChild(document.createElement('input'));
  note.focus();
  await act(async () => staging.resolve());
  // Two routes are the first one and the receipt. The question would be the third, and it waits
  // until the input has gone.
  expect([document.activeElement === note, router.routes.length]).toEqual([true, 2]);
  note.remove();
  await vi.waitFor(() => expect(router.routes).toHaveLength(3));
});

test('they are free again before the wallet closes', async () => {
  await open();
  await tap('tx_detail_shield');
  let before: readonly string[] = [];
  // Keeps what the wallet had been asked by the time the manager last told of a change. A discard
  // that came later would be missing from it.
  sessions.addListener(() => {
    before = endings();
  });
  await act(async () => sessions.lock());
  expect(before).toEqual(['discard']);
  // The question went with the session, and the receipt stayed.
  expect(router.routes).toHaveLength(2);
});

test('a doubtful end is no invitation to try again', async () => {
  await open();
  wallet.failNext('commit', new BroadcastUncertainException('timed out'));
  await tap('tx_detail_shield');
  await tap('shield_confirm_send');
  expect(snackBars.current?.message).toContain('Check your activity before sending again');
  // The transaction may be out already, so its funds must not be freed: no discard follows the
  // failed commit.
  expect(endings()).toEqual(['commit']);
});

test('whoever leaves the page during the shield hears of its end', async () => {
  await open();
  await tap('tx_detail_shield');
  // Holds the commit, so that the page is left after the send began and before it ended.
  const sending = wallet.holdNext('commit');
  await tap('shield_confirm_send');
  await act(async () => router.pop());
  await act(async () => sending.resolve());
  // Leaving does not undo a send under way. The session is still open, so the message gets through
  // although the card is gone.
  expect([endings(), snackBars.current?.message]).toEqual([
    ['commit'],
    'Shielding 0.00199 ZEC — it shows as shielded once confirmed.',
  ]);
});
