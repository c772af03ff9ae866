/*
 * Checks what becomes of an order after it is made: how it returns from the history, how it is
 * followed, and how it ends. Each test writes an entry or makes an order, sets what the fake
 * provider answers and what the fake wallet says of its payment, and then lets time pass or sends
 * events. Time is faked, so a step of 15 seconds or the limit of half an hour passes at once. The
 * last tests turn to a wallet without an address and to the reading of balances.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { WalletException } from '#/core/error/exceptions';
import { ok } from '#/core/error/result';
import type { SwapHistoryEntry } from '#/core/swaps/swap_history_entry';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { sampleSwap } from '#/core/swaps/testing/sample_swap';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import { ConnectingSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { ProviderOrder } from '../domain/orders/provider_order';
import { loadAddressRules, newSwap } from '../testing/new_swap';
import type { UnifiedSwapBloc } from './unified_swap_bloc';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapCancelled,
  UnifiedSwapConfirmed,
  UnifiedSwapDepositRetried,
  UnifiedSwapDestinationChanged,
  UnifiedSwapFlipped,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStarted,
  UnifiedSwapStatusRefreshed,
} from './unified_swap_event';
import type { UnifiedSwapState } from './unified_swap_state';

const { bitcoin } = CoinType;

let app: ReturnType<typeof newSwap>;
beforeAll(loadAddressRules);
// The timers are replaced before the app is made, so whatever it schedules already runs on the
// faked clock. A new app for each test keeps history and answers apart.
beforeEach(() => {
  vi.useFakeTimers();
  app = newSwap(bitcoin);
});
afterEach(() => void vi.useRealTimers());

/**
 * Says nothing but the status: no deposit address and no amount. A test that still finds these in
 * the state knows that they come from the stored entry.
 */
const answer = (status: SwapOrderStatus) => async () =>
  ok(new ProviderOrder({ provider: 'swift', id: '1', status }));
/**
 * Months count from 0 in `Date.UTC`, so this is the first of January. The row with 11 and 25 below
 * is seven days older.
 */
const ofWallet = { walletId: 'wallet', createdAt: Date.UTC(2026, 0, 1) };

/**
 * Into a bitcoin wallet from another coin: the deposit comes from outside, and the wallet has no
 * payment to tell of.
 */
const fromOutside = { fromKey: 'ETH:ETH', toKey: 'BTC:BTC', isMadeHere: true };

// Each row has what differs in the stored entry, what the wallet says of the payment (null:
// nothing at all), and what the screen then shows. With null, `isMadeHere` decides: this device
// would know of its own payment, so the order counts as unpaid, while one made elsewhere is only
// followed.
test.each<
  [entry: Partial<SwapHistoryEntry>, PaymentStanding['kind'] | null, shown: Partial<UnifiedSwapState>]
>([
  [{}, 'leaving', { isDepositInDoubt: true, canLeaveOrder: true }],
  [{}, 'sent', { depositTxId: 'tx', canLeaveOrder: true }],
  [{}, 'unsent', { status: 'depositFailed', canRetryDeposit: true }],
  [{ depositTxId: 'lost' }, 'unsent', { status: 'depositFailed', canRetryDeposit: true }],
  [{ isMadeHere: true }, null, { status: 'depositFailed', canRetryDeposit: true }],
  [{ isMadeHere: true, depositTxId: 'old' }, null, { depositTxId: 'old', canLeaveOrder: true }],
  // The wallet doesn't remember so far back.
  [{ isMadeHere: true, createdAt: Date.UTC(2025, 11, 25) }, null, { canLeaveOrder: true }],
  // Another device pays it.
  [{}, null, { canLeaveOrder: true }],
  [{ status: 'sending' }, null, { canLeaveOrder: true }],
  [fromOutside, null, { canCancelOrder: true }],
  [{ ...fromOutside, status: 'sending' }, null, { canLeaveOrder: true }],
])('an open order comes back as the wallet knows it: %o, %s', async (changes, kind, shown) => {
  // Written before `begin`, because starting is when an open order is looked for.
  await app.history.upsert(sampleSwap({ ...ofWallet, ...changes }));
  if (kind) {
    app.wallet.standings.set('cross:1', { kind, txId: kind === 'unsent' ? '' : 'tx' });
  }
  // The provider repeats the stored status, so the differences between the rows come from the
  // entry and the wallet.
  const { status = 'waiting' } = changes;
  app.answers.status = answer(status);
  const swap = await app.begin();
  // The flags are false unless the row's `shown` overrides them, so each row also proves what is
  // not offered. The address and the amount have to survive an answer that has neither.
  expect(swap.state).toMatchObject({
    status: 'monitoring',
    isDepositInDoubt: false,
    canCancelOrder: false,
    canLeaveOrder: false,
    canRetryDeposit: false,
    order: { depositAddress: 'bc1qdeposit', amount: 100_000n },
    ...shown,
  });
  // The wallet's word wins over the entry. With 'sent' and nothing stored it is 'tx'; with null
  // and 'old' stored it stays 'old'; with 'unsent' even the stored 'lost' has to be gone, which
  // the next line expects as ''.
  const { depositTxId = kind ? 'tx' : '' } = changes;
  expect(app.history.byId('cross:1')?.depositTxId).toBe(kind === 'unsent' ? '' : depositTxId);
  // Both ways out lead to the form, but only cancelling ends the order in the history. After a
  // reset the entry keeps the status it had.
  const isCancelled = !swap.state.canLeaveOrder;
  await app.send(swap, isCancelled ? new UnifiedSwapCancelled() : new UnifiedSwapReset());
  expect(swap.state.status).toBe('form');
  expect(app.history.byId('cross:1')?.status).toBe(isCancelled ? 'cancelled' : status);
});

// Only the first row may be paid: the provider has to name a deposit address, and the payout has
// to go to this wallet. Each of the others lacks one of the two.
test.each<[told: Partial<ProviderOrder>, mayPay: boolean]>([
  [{ depositAddress: '0xNamed', payoutAddress: sampleAddresses.bitcoin }, true],
  // A stranger's own order, whose provider is honest.
  [{ depositAddress: '0xNamed', payoutAddress: 'bc1qstranger' }, false],
  [{ depositAddress: '0xNamed' }, false],
  [{ payoutAddress: sampleAddresses.bitcoin }, false],
])(
  'an order of a backup is paid only as its provider says, and only into this wallet: %o',
  async (told, mayPay) => {
    const stored = { ...ofWallet, ...fromOutside, isMadeHere: false, depositAddress: '0xOfTheFile' };
    await app.history.upsert(sampleSwap(stored));
    // Holds the provider's answer back, so that the state before it can be looked at.
    const late = Promise.withResolvers<void>();
    const answered = new ProviderOrder({ provider: 'swift', id: '1', status: 'waiting', ...told });
    app.answers.status = () => late.promise.then(() => ok(answered));
    const swap = await app.begin();
    // The address of the stored entry must not be shown, not even until the provider answers.
    expect([swap.state.canBePaidFromOutside, swap.state.order?.depositAddress]).toEqual([false, '']);
    late.resolve();
    await app.pass();
    // The provider's address is shown even where it may not be paid: the second row gives false
    // with '0xNamed', the last one false with ''.
    expect([swap.state.canBePaidFromOutside, swap.state.order?.depositAddress]).toEqual([
      mayPay,
      told.depositAddress ?? '',
    ]);
  },
);

test('the next form knows what the last one knew, and its first swap isn’t dropped', async () => {
  app.usdPrices.set(nativeAsset(bitcoin).id, 90_000);
  const order = { id: '1', status: 'waiting', depositAddress: sampleAddresses.ethereum } as const;
  app.answers.order = async ({ amount, provider }) => ok(new ProviderOrder({ ...order, amount, provider }));
  const swap = await app.begin();
  // Flipped, the swap is paid from outside, so the review makes the order at once and no
  // confirmation is sent.
  await app.send(
    swap,
    new UnifiedSwapFlipped(),
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapReviewRequested(),
  );
  expect(swap.state).toMatchObject({ status: 'monitoring', canCancelOrder: true });
  // Counts anew at each call, so the same function serves before and after the cancelling.
  const reads = () => app.wallet.calls.filter(([name]) => name === 'getBalances').length;
  const before = reads();
  await app.send(swap, new UnifiedSwapCancelled());
  // These two come from the old state. The initial one would have to wait for the next sync and
  // the next prices.
  expect(swap.state.syncStatus).toBe(SyncedSyncStatus.instance);
  expect(swap.state.fromUsdPrice).toBe(90_000);
  expect(reads()).toBeGreaterThan(before);
  // The new form isn't flipped: the wallet pays this time, which takes a recipient and a
  // confirmation.
  await app.send(
    swap,
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapDestinationChanged({ address: sampleAddresses.ethereum }),
    new UnifiedSwapReviewRequested(),
    new UnifiedSwapConfirmed(),
  );
  // One order from before the cancelling and one from after it. A dropped second swap would leave
  // 1.
  expect([app.asked.orders.length, swap.state.status]).toEqual([2, 'monitoring']);
});

test('after half an hour the user is told, and who asks follows it anew', async () => {
  await app.history.upsert(sampleSwap(ofWallet));
  const swap = await app.begin();
  // 31 minutes are 1,860,000 ms, just over the limit of 1,800,000.
  for (let minute = 0; minute < 31; minute += 1) {
    await app.pass(60_000);
  }
  const words = 'Timed out waiting for the swap. Tap refresh to retry.';
  expect([swap.state.status, swap.state.failure?.words]).toEqual(['monitoring', words]);
  // Past the limit another minute brings no question, so the number stays. The refresh then asks
  // exactly once and takes the failure away.
  const { length } = app.asked.statuses;
  await app.pass(60_000);
  expect(app.asked.statuses).toHaveLength(length);
  await app.send(swap, new UnifiedSwapStatusRefreshed());
  expect([app.asked.statuses.length, swap.state.failure]).toEqual([length + 1, null]);
  app.answers.status = answer('refunded');
  // One step later the new answer is found without another tap: the refresh has started the
  // following again, not just asked once.
  await app.pass(15_000);
  expect(swap.state).toMatchObject({ status: 'completed', failure: null, order: { status: 'refunded' } });
});

test('coins that the provider has seen are never asked for again, whatever it says later', async () => {
  await app.history.upsert(sampleSwap({ ...ofWallet, fromKey: 'ETH:ETH', toKey: 'BTC:BTC' }));
  app.answers.status = answer('confirming');
  const swap = await app.begin();
  // A step back from 'confirming' to 'waiting' is ignored in the state and in the history, or the
  // screen would ask for coins that are on their way. 'exchanging' below is a step forward and is
  // taken.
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

test('an order that ended while nobody paid it is not offered again', async () => {
  await app.history.upsert(sampleSwap({ ...ofWallet, isMadeHere: true }));
  // From the entry alone this would be 'depositFailed' with a retry, as in the table above. The
  // one look at the start finds that the order is over.
  app.answers.status = answer('expired');
  expect((await app.begin()).state).toMatchObject({ status: 'completed', order: { status: 'expired' } });
});

test('a deposit that the wallet has given up is told, and the same order can be paid', async () => {
  await app.history.upsert(sampleSwap({ ...ofWallet, isMadeHere: true }));
  app.wallet.standings.set('cross:1', { kind: 'leaving', txId: 'tx' });
  // The provider now names another deposit address. The payment at the end must still go to the
  // stored 'bc1qdeposit'.
  const elsewhere = { provider: 'swift', id: '1', status: 'waiting', depositAddress: 'elsewhere' } as const;
  app.answers.status = async () => ok(new ProviderOrder(elsewhere));
  const swap = await app.begin();
  // Nothing announces this change: the monitor finds it at its next step, 15 seconds later.
  app.wallet.standings.set('cross:1', { kind: 'unsent', txId: '' });
  await app.pass(15_000);
  expect(swap.state).toMatchObject({ status: 'depositFailed', canRetryDeposit: true });
  await app.send(swap, new UnifiedSwapDepositRetried());
  // `paysFor` ties the second payment to the same order, with the amount and the address that it
  // had from the start.
  expect(app.wallet.calls).toContainEqual([
    'submitTransfer',
    expect.objectContaining({ amount: 100_000n, destination: 'bc1qdeposit', paysFor: 'cross:1' }),
  ]);
});

test('a deposit that was refused and arrives all the same is no longer called unsent', async () => {
  await app.history.upsert(sampleSwap({ ...ofWallet, isMadeHere: true }));
  app.answers.status = answer('waiting');
  const swap = await app.begin();
  expect(swap.state.status).toBe('depositFailed');
  app.wallet.standings.set('cross:1', { kind: 'sent', txId: 'tx' });
  app.answers.status = answer('exchanging');
  // The changed standing alone does nothing. A sync status makes the bloc ask the wallet again,
  // and it leaves 'depositFailed' for the monitor.
  app.wallet.emit(SyncedSyncStatus.withNews);
  await app.pass();
  expect(swap.state).toMatchObject({
    status: 'monitoring',
    depositTxId: 'tx',
    order: { status: 'exchanging' },
  });
});

test('a late answer about the order doesn’t say that nothing was sent, while it is paid', async () => {
  await app.history.upsert(sampleSwap({ ...ofWallet, isMadeHere: true }));
  const late = Promise.withResolvers<void>();
  // The question asked at the start hangs until `late` is resolved, long after the user has tried
  // again.
  app.answers.status = () => late.promise.then(answer('waiting'));
  const swap = await app.begin();
  // Later questions get no answer at all, so only the late one can change the state. It says
  // 'waiting', which must not turn 'depositing' back into a failure.
  app.answers.status = () => new Promise(() => {});
  await app.send(swap, new UnifiedSwapDepositRetried());
  late.resolve();
  await app.pass();
  expect(swap.state.status).toBe('depositing');
});

test('nobody asks for a screen that has gone', async () => {
  await app.history.upsert(sampleSwap(ofWallet));
  const swap = await app.begin();
  swap.close();
  const { length } = app.asked.statuses;
  // A minute has room for four steps, and none of them may ask once the bloc is closed.
  await app.pass(60_000);
  expect(app.asked.statuses).toHaveLength(length);
});

test.each<readonly [string, (swap: UnifiedSwapBloc) => unknown]>([
  ['can be tried again', (swap) => app.send(swap, new UnifiedSwapStarted())],
  ['is tried again once it has synced', () => app.wallet.emit(SyncedSyncStatus.withNews)],
])('a wallet without an address %s', async (_, act) => {
  // Fails a single call, so the next attempt gets the address.
  app.wallet.failNext('getAddress', new WalletException('busy'));
  const swap = await app.begin();
  expect(swap.state.status).toBe('loadFailure');
  await act(swap);
  // Emitting a sync status isn't waited for as `send` is, so the events that follow from it need
  // this turn to run.
  await app.pass();
  expect(swap.state).toMatchObject({ status: 'form', walletAddress: app.wallet.address });
});

test('balances are read when the first sync ends and when coins come, and until then nothing is reviewed', async () => {
  // Before `begin`, so that the bloc starts with a wallet that hasn't synced.
  app.wallet.emit(ConnectingSyncStatus.instance);
  const swap = await app.begin();
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }), new UnifiedSwapReviewRequested());
  expect(swap.state.status).toBe('form');
  app.wallet.setBalance(7n);
  // Has no news, and counts because the status before was connecting.
  app.wallet.emit(SyncedSyncStatus.instance);
  await app.pass();
  expect(swap.state.sendBalanceAtomic).toBe(7n);
  app.wallet.setBalance(8n);
  // From synced to synced only news leads to a read. With `instance` here the balance would stay
  // at 7.
  app.wallet.emit(SyncedSyncStatus.withNews);
  await app.pass();
  expect(swap.state.sendBalanceAtomic).toBe(8n);
});
