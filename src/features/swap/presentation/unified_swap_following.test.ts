import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { WalletException } from '#/core/error/exceptions';
import { ok } from '#/core/error/result';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { sampleSwap } from '#/core/swaps/testing/sample_swap';
import { ConnectingSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { ProviderOrder } from '../domain/orders/provider_order';
import { loadAddressRules, newSwap } from '../testing/new_swap';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapCancelled,
  UnifiedSwapConfirmed,
  UnifiedSwapDestinationChanged,
  UnifiedSwapFlipped,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStarted,
  UnifiedSwapStatusRefreshed,
} from './unified_swap_event';

const { bitcoin } = CoinType;

let app: ReturnType<typeof newSwap>;
beforeAll(loadAddressRules);
beforeEach(() => {
  vi.useFakeTimers();
  app = newSwap(bitcoin);
});
afterEach(() => void vi.useRealTimers());

const answer = (status: SwapOrderStatus) => async () =>
  ok(new ProviderOrder({ provider: 'swift', id: '1', status }));
const ofWallet = { walletId: 'wallet' };

test.each([
  // What is in the history, whether its deposit is in doubt, and what leads on.
  [{}, true, 'canCancelOrder'],
  [{ depositTxId: 'tx' }, false, 'canLeaveOrder'],
  [{ depositTxId: 'tx', isDepositInDoubt: true }, true, 'canCancelOrder'],
  [{ status: 'sending' }, false, 'canLeaveOrder'],
  [{ fromKey: 'ETH:ETH', toKey: 'BTC:BTC' }, false, 'canCancelOrder'],
  [{ fromKey: 'ETH:ETH', toKey: 'BTC:BTC', status: 'sending' }, false, 'canLeaveOrder'],
] as const)('an open order comes back and holds nobody: %o', async (changes, isInDoubt, wayOut) => {
  await app.history.upsert(sampleSwap({ ...ofWallet, ...changes }));
  const status = 'status' in changes ? changes.status : 'waiting';
  app.answers.status = answer(status);
  const swap = await app.begin();
  expect(swap.state).toMatchObject({
    status: 'monitoring',
    depositOutcomeUnknown: isInDoubt,
    canCancelOrder: wayOut === 'canCancelOrder',
    canLeaveOrder: wayOut === 'canLeaveOrder',
    order: { depositAddress: 'bc1qdeposit', amount: 100_000n },
  });
  const isCancelled = wayOut === 'canCancelOrder';
  await app.send(swap, isCancelled ? new UnifiedSwapCancelled() : new UnifiedSwapReset());
  expect(swap.state.status).toBe('form');
  expect(app.history.byId('cross:1')?.status).toBe(isCancelled ? 'cancelled' : status);
});

test('the next form knows what the last one knew, and its first swap isn’t dropped', async () => {
  app.usdPrices.set(nativeAsset(bitcoin).id, 90_000);
  const swap = await app.begin();
  await app.send(
    swap,
    new UnifiedSwapFlipped(),
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapReviewRequested(),
  );
  expect(swap.state).toMatchObject({ status: 'monitoring', canCancelOrder: true });
  const reads = () => app.wallet.calls.filter(([name]) => name === 'getBalances').length;
  const before = reads();
  await app.send(swap, new UnifiedSwapCancelled());
  expect(swap.state.syncStatus).toBe(SyncedSyncStatus.instance);
  expect(swap.state.fromUsdPrice).toBe(90_000);
  expect(reads()).toBeGreaterThan(before);
  await app.send(
    swap,
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapDestinationChanged({ address: sampleAddresses.ethereum }),
    new UnifiedSwapReviewRequested(),
    new UnifiedSwapConfirmed(),
  );
  expect([app.asked.orders.length, swap.state.status]).toEqual([2, 'monitoring']);
});

test('after half an hour the user is told, and can still ask', async () => {
  await app.history.upsert(sampleSwap(ofWallet));
  const swap = await app.begin();
  for (let minute = 0; minute < 31; minute += 1) {
    await app.pass(60_000);
  }
  const words = 'Timed out waiting for the swap. Tap refresh to retry.';
  expect([swap.state.status, swap.state.failure?.words]).toEqual(['monitoring', words]);
  const { length } = app.asked.statuses;
  await app.pass(60_000);
  expect(app.asked.statuses).toHaveLength(length);
  await app.send(swap, new UnifiedSwapStatusRefreshed());
  expect([app.asked.statuses.length, swap.state.failure?.words]).toEqual([length + 1, words]);
  app.answers.status = answer('refunded');
  await app.send(swap, new UnifiedSwapStatusRefreshed());
  expect(swap.state).toMatchObject({ status: 'completed', failure: null, order: { status: 'refunded' } });
});

test('coins that the provider has seen are never asked for again, whatever it says later', async () => {
  await app.history.upsert(sampleSwap({ ...ofWallet, fromKey: 'ETH:ETH', toKey: 'BTC:BTC' }));
  app.answers.status = answer('confirming');
  const swap = await app.begin();
  app.answers.status = answer('waiting');
  await app.pass(15_000);
  expect([swap.state.order?.status, app.history.byId('cross:1')?.status]).toEqual([
    'confirming',
    'confirming',
  ]);
  app.answers.status = answer('exchanging');
  await app.pass(15_000);
  expect(swap.state.order?.status).toBe('exchanging');
});

test('nobody asks for a screen that has gone', async () => {
  await app.history.upsert(sampleSwap(ofWallet));
  const swap = await app.begin();
  swap.close();
  const { length } = app.asked.statuses;
  await app.pass(60_000);
  expect(app.asked.statuses).toHaveLength(length);
});

test('a wallet without an address can be tried again', async () => {
  app.wallet.failNext('getAddress', new WalletException('busy'));
  const swap = await app.begin();
  expect(swap.state.status).toBe('loadFailure');
  await app.send(swap, new UnifiedSwapStarted());
  expect(swap.state).toMatchObject({ status: 'form', walletAddress: app.wallet.address });
});

test('balances are read when the first sync ends, and until then nothing is reviewed', async () => {
  app.wallet.emit(ConnectingSyncStatus.instance);
  const swap = await app.begin();
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }), new UnifiedSwapReviewRequested());
  expect(swap.state.status).toBe('form');
  app.wallet.setBalance(7n);
  app.wallet.emit(SyncedSyncStatus.instance);
  await app.pass();
  expect(swap.state.sendBalanceAtomic).toBe(7n);
});
