/*
 * Runs SwapHistoryBloc against a history store on fake preferences, a session manager with a fake
 * wallet, and a clock that stands still. Tests write their entries first, set the provider's
 * answer through status where it matters, then open the bloc and look at its rows or at the store.
 * A session has to begin before the bloc is opened, because the bloc remembers the generation and
 * shows nothing new once it has changed. Tests that act while an order is being asked about hold
 * the answer back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { ok, type Result } from '#/core/error/result';
import { WalletRecord } from '#/core/registry/wallet_record';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { SwapHistoryEntry } from '#/core/swaps/swap_history_entry';
import { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { sampleSwap } from '#/core/swaps/testing/sample_swap';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { ProviderOrder } from '../../domain/orders/provider_order';
import { bridgeProviderId } from '../../domain/swap_provider';
import { SwapHistoryBloc } from './swap_history_bloc';
import { SwapHistoryStarted } from './swap_history_event';
import { swapHistoryTimestamp, swapHistoryTitle } from './swap_history_texts';

/**
 * Some 1157 days after zero, so an entry with createdAt 1 is far older than the day after which an
 * unpaid private payment ends.
 */
const now = 100_000_000_000;
const dayMs = 86_400_000;
const record = new WalletRecord({
  id: 'bitcoin_1',
  coin: CoinType.bitcoin,
  displayName: 'Savings',
  createdAt: 1,
});

let preferences: FakePreferences;
let history: SwapHistoryStore;
let sessions: WalletSessionManager;
/**
 * The bloc calls it through a closure, so a test can put another answer in its place.
 */
let status: () => Promise<Result<ProviderOrder>>;
beforeEach(() => {
  preferences = new FakePreferences();
  history = new SwapHistoryStore(preferences);
  sessions = new WalletSessionManager();
  // Unlocked with the PIN, so the bloc reads the entries of all wallets unless a test changes
  // that.
  sessions.begin('bitcoin_1', FakeLifecycleWallet.opened(CoinType.bitcoin), { unlockedWith: 'pin' });
  status = async () => answer();
});

const answer = (fields: Partial<ProviderOrder> = {}) =>
  ok(new ProviderOrder({ provider: 'swift', id: '1', status: 'waiting', ...fields }));

function open(): SwapHistoryBloc {
  const bloc = new SwapHistoryBloc({
    history,
    sessions,
    registry: { byId: (id) => (id === record.id ? record : null) },
    getStatus: { call: () => status() },
    getProviders: { call: async () => ok([{ id: 'swift', name: 'Swift', url: null }]) },
    clock: { now: () => now },
  });
  bloc.add(new SwapHistoryStarted());
  return bloc;
}

async function load(): Promise<SwapHistoryBloc> {
  const bloc = open();
  // Both fields are needed: the rows are already loaded while open orders are still being asked
  // about, and only then does refreshing end.
  await vi.waitFor(() => expect(bloc.state).toMatchObject({ status: 'loaded', refreshing: false }));
  return bloc;
}

/**
 * Fails the test when the entry is missing, so callers needn't deal with null.
 */
const stored = (id = 'cross:1') => history.byId(id) ?? expect.fail(id);

test('who has entered the PIN sees all wallets, others the open one', async () => {
  await history.upsert(
    sampleSwap({ status: 'success' }),
    sampleSwap({
      id: 'native:2',
      walletId: 'gone',
      route: 'native',
      providerId: 'tindraldollar',
      createdAt: 9,
    }),
  );
  // The wallet of the second entry isn't in the registry, so its row has none. Its provider's name
  // comes from the bloc itself, as the provider list here doesn't hold it.
  const { rows } = (await load()).state;
  expect(rows.map(({ providerName, wallet }) => [providerName, wallet?.displayName])).toEqual([
    ['Tindral Dollar', undefined],
    ['Swift', 'Savings'],
  ]);
  // The next bloc reads only the entries of the open wallet, and the one of the wallet that is
  // gone drops out.
  sessions.recordPinCleared();
  expect((await load()).state.rows).toHaveLength(1);
});

test('an open order is asked about, and keeps what its screen has written meanwhile', async () => {
  await history.upsert(sampleSwap());
  const held = Promise.withResolvers<Result<ProviderOrder>>();
  status = () => held.promise;
  const bloc = open();
  await vi.waitFor(() => expect(bloc.state.status).toBe('loaded'));
  // Written after the question went out. The bloc reads the entry again when the answer comes, or
  // its own write would wipe out this deposit.
  await history.upsert(stored().copyWith({ depositTxId: 'tx' }));
  held.resolve(answer({ status: 'exchanging', amountTo: 7n }));
  await vi.waitFor(() => expect(bloc.state.refreshing).toBe(false));
  expect(stored()).toMatchObject({ depositTxId: 'tx', status: 'exchanging', amountTo: 7n, updatedAt: now });
  expect(bloc.state.rows[0]?.entry).toEqual(stored());
});

test.each<[string, () => Promise<void> | void, string]>([
  ['it was cancelled', () => history.upsert(stored().copyWith({ status: 'cancelled' })), 'cancelled'],
  ['another session began', () => sessions.lock(), 'waiting'],
])('a late answer isn’t shown: %s', async (_, happens, shown) => {
  await history.upsert(sampleSwap());
  const held = Promise.withResolvers<Result<ProviderOrder>>();
  status = () => held.promise;
  const bloc = open();
  await vi.waitFor(() => expect(bloc.state.status).toBe('loaded'));
  await happens();
  held.resolve(answer({ status: 'expired' }));
  // Nothing in the rows tells when the answer has been dealt with, so one turn of the timer queue
  // lets the pending promises finish.
  await new Promise((resolve) => setTimeout(resolve));
  expect(bloc.state.rows.map(({ entry }) => entry.status)).toEqual([shown]);
});

test.each<[Partial<SwapHistoryEntry>, SwapOrderStatus, SwapOrderStatus]>([
  [{ status: 'cancelled' }, 'exchanging', 'exchanging'],
  [{ status: 'expired' }, 'refunded', 'refunded'],
  [{ status: 'cancelled' }, 'expired', 'cancelled'],
  [{ status: 'expired', orderId: 'deposit:1' }, 'confirming', 'expired'],
  [{ status: 'cancelled', updatedAt: now - 7 * dayMs }, 'success', 'cancelled'],
])('for a week, coins bring an order back that was given up: %o, %s', async (changes, said, ends) => {
  // The changes come last, so the final case replaces the age of one day with exactly seven. The
  // limit itself no longer counts as recent, and the success isn't taken over.
  await history.upsert(sampleSwap({ updatedAt: now - dayMs, ...changes }));
  status = async () => answer({ status: said });
  await load();
  expect(stored().status).toBe(ends);
});

test.each<[PaymentStanding, before: string, after: string]>([
  [{ kind: 'unsent', txId: '' }, 'tx', ''],
  [{ kind: 'sent', txId: 'tx' }, '', 'tx'],
])('the wallet’s word on its deposit counts: %o', async (standing, before, after) => {
  await history.upsert(sampleSwap({ walletId: 'bitcoin_1', status: 'expired', depositTxId: before }));
  const whatBecameOf = (key: string) => (key === stored().id ? standing : null);
  // A new session with a wallet that knows only this entry's deposit. The bloc asks it before it
  // builds the rows: unsent empties the id, sent fills in a missing one.
  sessions.begin('bitcoin_1', Object.assign(FakeLifecycleWallet.opened(CoinType.bitcoin), { whatBecameOf }));
  const [row] = (await load()).state.rows;
  expect([row?.entry.depositTxId, stored().depositTxId]).toEqual([after, after]);
});

test('a swap with an asset of the providers’ catalogue is followed, too', async () => {
  await history.upsert(sampleSwap({ toKey: 'PEPE:ETH', amountTo: null }));
  status = async () => answer({ status: 'success', amountTo: 5n * 10n ** 18n });
  // The answer's 5 × 10^18 units read as 5, so the asset is resolved from its key with 18
  // decimals.
  const [row = expect.fail()] = (await load()).state.rows;
  expect([row.entry.status, swapHistoryTitle(row)]).toEqual(['success', '0.001 BTC → 5 PEPE']);
});

test.each<[Partial<SwapHistoryEntry>, string]>([
  [{ createdAt: now - dayMs - 1 }, 'expired'],
  [{ createdAt: now - dayMs }, 'waiting'],
  [{ createdAt: 1, depositTxId: 'tx' }, 'waiting'],
  [{ createdAt: 1, kind: 'swap' }, 'waiting'],
  [{ createdAt: 1, kind: 'swap', providerId: bridgeProviderId, fromKey: 'TDUSD:ZANO' }, 'expired'],
  [
    { createdAt: 1, kind: 'swap', providerId: bridgeProviderId, fromKey: 'TDUSD:ZANO', isMadeHere: true },
    'waiting',
  ],
  [{ createdAt: 1, status: 'confirming' }, 'confirming'],
])('a private payment that nobody paid ends after a day: %o', async (changes, ends) => {
  // The provider says waiting in all these cases, so only the entry decides. One millisecond more
  // than a day expires it, exactly a day doesn't. A noted deposit or a status beyond waiting keeps
  // it open. A plain swap stays open too, unless it has the bridge's provider and source asset and
  // wasn't made here.
  await history.upsert(sampleSwap({ kind: 'privatePay', ...changes }));
  await load();
  expect(stored().status).toBe(ends);
});

test('a private payment that was cut short gets the id of its deposit, by which the activity knows it', async () => {
  await history.upsert(sampleSwap({ kind: 'privatePay', depositTxId: '' }));
  // The entry has no deposit id of its own, so the hash in the answer is taken over along with the
  // status.
  status = async () => answer({ status: 'confirming', depositHash: 'tx' });
  await load();
  expect(stored()).toMatchObject({ status: 'confirming', depositTxId: 'tx' });
});

test('the id of another payment is never taken for that of a private one', async () => {
  const other = sampleSwap({ id: 'cross:other', status: 'success', depositTxId: 'tx' });
  await history.upsert(other, sampleSwap({ kind: 'privatePay', depositTxId: '' }));
  status = async () => answer({ status: 'exchanging', depositHash: 'tx' });
  await load();
  // The hash already belongs to the other entry. Were it written into the private payment as well,
  // a lookup by deposit could lead to the wrong one.
  expect(history.forDeposit('tx')?.id).toBe(other.id);
});

test('the bridge says “confirming” of deposits that it has never heard of', async () => {
  await history.upsert(sampleSwap({ orderId: 'deposit:1' }));
  // No deposit is noted for this order, so the word of the bridge alone doesn't move it on.
  status = async () => answer({ status: 'confirming' });
  await load();
  expect(stored().status).toBe('waiting');
});

test('a deposit into the bridge that has failed on its chain is not confirming for ever', async () => {
  const deposit = sampleSwap({ orderId: 'deposit:1', status: 'confirming', depositTxId: '0x1' });
  await history.upsert(deposit);
  status = async () => answer({ status: 'confirming' });
  await load();
  expect(stored()).toMatchObject({ status: 'confirming', depositTxId: '0x1' });
  // From here on the wallet says that the deposit was never sent. That outweighs the bridge, which
  // still answers confirming: the id is emptied and the order waits again.
  (sessions.wallet as FakeLifecycleWallet).standings.set(deposit.id, { kind: 'unsent', txId: '' });
  await load();
  expect(stored()).toMatchObject({ status: 'waiting', depositTxId: '' });
});

test('what the bridge has paid out instead is what the amount counts', async () => {
  await history.upsert(sampleSwap({ toKey: 'TDUSD:ZANO' }));
  // The settled asset replaces the receiving one in the entry, and the row resolves it anew. The
  // 10^12 units are therefore counted as 1 ZANO.
  status = async () => answer({ status: 'success', amountTo: 10n ** 12n, settledAssetKey: 'ZANO:ZANO' });
  const [row = expect.fail()] = (await load()).state.rows;
  expect(swapHistoryTitle(row)).toBe('0.001 BTC → 1 ZANO');
});

// Without an amount only the asset is named, a private payment shows only what arrives, an unknown
// key stands as it is, and an empty one becomes a question mark.
test.each<[Partial<SwapHistoryEntry>, string]>([
  [{ amountTo: null }, '0.001 BTC → ZANO'],
  [{ kind: 'privatePay' }, 'Private Pay · 5 ZANO'],
  [{ fromKey: 'GONE', toKey: '' }, 'GONE → ?'],
])('titles: %o', async (changes, title) => {
  await history.upsert(sampleSwap({ status: 'success', ...changes }));
  const [row = expect.fail()] = (await load()).state.rows;
  expect(swapHistoryTitle(row)).toBe(title);
});

test('a swap without a time', () => {
  // Zero counts as no time at all, not as the first moment of 1970.
  expect(swapHistoryTimestamp(0)).toBe('—');
});
