/*
 * Tests the home's bloc against a fake wallet, with a clock and timers that move only when a test
 * says so. Tests make an app, open a home on it, change what the wallet or a service answers, let
 * time pass, and then look at the state or at the counted calls. Several homes can be opened on
 * one app, which shows what is remembered between them. The first group runs for each coin and
 * takes its expectations from the chain's capabilities, the later tests use the coins they need.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { chainCapabilities } from '#/config/chain_capabilities';
import { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { WalletFailure } from '#/core/error/failures';
import { fail, ok } from '#/core/error/result';
import { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import { StakingSnapshot } from '#/core/wallet/staking_snapshot';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
} from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { newHome } from '../testing/new_home';
import type { WalletHomeBloc } from './wallet_home_bloc';
import {
  WalletHomeAssetsReordered,
  WalletHomeLoadRequested,
  WalletHomeRefreshed,
  WalletHomeResumed,
  WalletHomeResyncRequested,
} from './wallet_home_event';

const { zano, monero, bitcoin, ethereum, bitcoinCash, solana, zcash } = CoinType;
const synced = SyncedSyncStatus.instance;
const offline = new NetworkException('no route');

/**
 * Shared by the helpers below, so a test has to set it, directly or through openHome, before it
 * calls loaded, pass or transfer.
 */
let app: ReturnType<typeof newHome>;

// Has to come before a home is opened, so that the timers it starts are under the control of pass.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Moves the app's clock and the timers by the same time, or ages and intervals would disagree. The
 * clock goes first, so callbacks already see the new time. With 0, only what is due now and
 * pending promises get to run.
 */
async function pass(milliseconds: number): Promise<void> {
  app.clock.advance(milliseconds);
  await vi.advanceTimersByTimeAsync(milliseconds);
}

/** The home of a wallet that has synced and is read. */
async function openHome(coin: CoinType): Promise<WalletHomeBloc> {
  app = newHome(coin);
  app.wallet.emit(synced);
  return loaded();
}

/**
 * Opens another home on the app that is already there. Calling it again after close stands for
 * coming back with everything that was stored.
 */
async function loaded(): Promise<WalletHomeBloc> {
  const home = app.open();
  home.add(new WalletHomeLoadRequested());
  await pass(0);
  return home;
}

/**
 * An unconfirmed incoming payment of 5 units in the native asset, unless changes say otherwise.
 * They are spread last and so win.
 */
const transfer = (txId: string, changes: Partial<WalletTransfer> = {}) =>
  new WalletTransfer({
    txId,
    assetId: nativeAsset(app.wallet.coin).id,
    amount: 5n,
    incoming: true,
    confirmations: 0,
    timestamp: new Date(0),
    ...changes,
  });

describe.each(CoinType.values)('$name', (coin) => {
  const native = nativeAsset(coin);
  const { balanceCatchUp, contractTokens, multiAsset, nativeStaking } = chainCapabilities[coin.name];

  // The first home lives for one 15-second round, long enough to read and store 7 units, a
  // transfer and a price.
  test('the home begins with what was shown last and goes on with what the wallet says', async () => {
    const first = await openHome(coin);
    expect(first.state).toMatchObject({ status: 'loaded', balancesLive: true, holdsFunds: false });
    app.wallet.setBalance(7n);
    app.wallet.transfers = [transfer('a')];
    app.prices.usd.set(native.id, 2);
    await pass(15_000);
    first.close();

    // With the answer held back, what the second home shows can only come from the store.
    const slow = app.wallet.holdNext('getBalances');
    const home = await loaded();
    // The remembered 7 units are shown, but they don't count as funds until the wallet has
    // answered.
    expect(home.state).toMatchObject({
      balancesLive: false,
      holdsFunds: false,
      recentTransfers: [transfer('a')],
    });
    expect(home.state.balances.get(native.id)?.total).toBe(7n);
    app.wallet.setBalance(9n);
    slow.resolve();
    await pass(0);
    expect(home.state).toMatchObject({ holdsFunds: true, usdPrices: new Map([[native.id, 2]]) });
    expect(home.state.balances.get(native.id)?.total).toBe(9n);
    // The wallet had already synced before the first home opened, so neither home has to start it.
    expect(app.counts('startSync')).toEqual([0]);
  });

  // Of the five transfers only "first" is told. The outgoing one, the one with 7 confirmations and
  // the stake withdrawal are passed over, while 6 confirmations are still new enough. "second"
  // stays untold, as it comes later in the list.
  test('a payment is told once, with the balance that it makes', async () => {
    const home = await openHome(coin);
    const told: (string | undefined)[] = [];
    home.stream.listen(({ newIncoming, balances }) => {
      // The same payment can stand in several states in a row, so only a change of id is noted.
      // The balance is checked at the moment of telling.
      if (newIncoming && told.at(-1) !== newIncoming.txId) {
        told.push(newIncoming.txId);
        expect(balances.get(native.id)?.total).toBe(5n);
      }
    });
    app.wallet.transfers = [
      transfer('out', { incoming: false }),
      transfer('old', { confirmations: 7 }),
      transfer('unstaked', { purpose: 'stakeWithdrawal' }),
      transfer('first', { confirmations: 6 }),
      transfer('second'),
    ];
    // A copy made before the payment. The next read answers with it once, as a wallet would whose
    // history is ahead of its balance, so the home must read again before it tells.
    const before = new Map(app.wallet.balances);
    app.wallet.setBalance(5n);
    vi.spyOn(app.wallet, 'getBalances').mockResolvedValueOnce(before);
    const [looksBefore = 0] = app.counts('syncNow');
    const looks = () => (app.counts('syncNow')[0] ?? 0) - looksBefore;
    await pass(15_000);
    expect(told).toEqual(['first']);
    // The next look at the chain comes exactly 5 seconds later: one look so far at 4,999 ms, two
    // at 5,000. Chains without the catch-up make none.
    await pass(4_999);
    expect(looks()).toBe(balanceCatchUp ? 1 : 0);
    await pass(1);
    expect(looks()).toBe(balanceCatchUp ? 2 : 0);
    await pass(60_000);
    expect(told).toEqual(['first']);
    expect(home.state.newIncoming).toBeNull();
  });

  // The first reading after the sync sets what is known already. Only "now", which turns up in a
  // later round, is news.
  test('what came while the app was closed is no news', async () => {
    app = newHome(coin);
    app.wallet.emit(new ConnectingSyncStatus());
    const home = await loaded();
    app.wallet.transfers = [transfer('while closed')];
    app.wallet.emit(synced);
    await pass(0);
    expect(home.state).toMatchObject({ recentTransfers: [transfer('while closed')], newIncoming: null });
    app.wallet.transfers = [transfer('now'), transfer('while closed')];
    await pass(15_000);
    expect(home.state.newIncoming?.txId).toBe('now');
  });

  test('activity that can not be read is kept, and said to be out of reach where a service has it', async () => {
    app = newHome(coin);
    app.wallet.transfers = [transfer('a')];
    const home = await loaded();
    // Only one read fails. The old transfers stay in the state, and the next round takes the
    // notice away again.
    app.wallet.failNext('getTransfersPage', offline);
    await pass(15_000);
    expect(home.state).toMatchObject({
      recentTransfers: [transfer('a')],
      recentTransfersUnavailable: balanceCatchUp,
    });
    await pass(15_000);
    expect(home.state.recentTransfersUnavailable).toBe(false);
  });

  test('"no activity" is said once the history has nothing more, which is soon gone through', async () => {
    app = newHome(coin);
    const pages = vi.spyOn(app.wallet, 'getTransfersPage');
    // Four empty pages claim that there is more. The fifth call gets the fake wallet's own answer,
    // which ends the search within 3.5 seconds.
    for (let page = 0; page < 4; page += 1) {
      pages.mockResolvedValueOnce({ transfers: [], hasOlder: true });
    }
    const home = await loaded();
    expect(home.state.recentTransfersSought).toBe(true);
    await pass(3_500);
    expect([pages.mock.calls.length, home.state.recentTransfersSought]).toEqual([5, false]);
    pages.mockResolvedValue({ transfers: [], hasOlder: true });
    await pass(120_000);
    // The count includes the first five calls, so fewer than 25 are new in two minutes. A history
    // that never ends must not be asked every second, which would make 120.
    expect(pages.mock.calls.length).toBeLessThan(30);
    expect(home.state.recentTransfersSought).toBe(true);
  });

  test('pools, stakes and tokens are read where the chain has them', async () => {
    const token = new Asset({
      id: `${coin.name}:token`,
      ticker: 'TOK',
      name: 'Token',
      decimals: 6,
      dustAtomic: 10n,
    });
    const dust = token.copyWith({ id: `${coin.name}:dust` });
    const hidden = token.copyWith({ id: `${coin.name}:hidden` });
    const home = await openHome(coin);
    // The dust limit is 10 units: a balance of exactly 10 is listed and 9 is not. The third has
    // plenty, but is switched off.
    app.wallet.setBalance(10n, token);
    app.wallet.setBalance(9n, dust);
    app.wallet.setBalance(100n, hidden);
    await app.visibility.setEnabled(hidden.id, false);
    // Pools and stakes are set for every coin, so that chains without them prove that they leave
    // them out.
    app.wallet.pools = new Map([['transparent', 100_000n]]);
    const stakes = new StakingSnapshot({ positions: [], minimum: null, readAt: null, epochEndsAt: null });
    // The snapshot has no positions, so its getter is replaced to report 3 staked units.
    vi.spyOn(stakes, 'staked', 'get').mockReturnValue(3n);
    app.wallet.stakes = stakes;
    await pass(15_000);

    const isZcash = coin === CoinType.zcash;
    expect(home.state).toMatchObject({
      poolBalances: isZcash ? app.wallet.pools : new Map(),
      canShield: isZcash,
      migration: isZcash ? PoolMigrationStatus.none : null,
      offersMigration: false,
      stakedBalance: nativeStaking ? 3n : null,
    });
    const listed = home.state.whitelistedAssets.map(({ asset }) => asset.id);
    expect(listed.filter((id) => id !== native.id)).toEqual(contractTokens ? [token.id] : []);
    expect(listed).toContain(native.id);

    const order = [token.id, native.id];
    home.add(new WalletHomeAssetsReordered({ order }));
    await pass(0);
    home.close();
    // The new home gets no load request, so its order comes from the store. Where tokens can't be
    // listed, the unknown id in the order does no harm and the native asset remains.
    expect(app.open().state.whitelistedAssets.map(({ asset }) => asset.id)).toEqual(
      multiAsset && contractTokens ? order : [native.id],
    );
  });
});

test('what is asked for while the wallet is read runs once afterwards, with a look at the chain if anyone wants it', async () => {
  const home = await openHome(ethereum);
  const slow = app.wallet.holdNext('getBalances');
  home.add(new WalletHomeRefreshed({ syncFirst: false }));
  // Counted after the first refresh, whose read is held and therefore already included.
  const before = app.counts('getBalances', 'syncNow');
  // Three requests arrive during the held read and melt into one. Since one of the three wants a
  // look at the chain, that single run makes it.
  for (const syncFirst of [false, true, false]) {
    home.add(new WalletHomeRefreshed({ syncFirst }));
  }
  slow.resolve();
  await pass(0);
  const [reads = 0, looks = 0] = before;
  expect(app.counts('getBalances', 'syncNow')).toEqual([reads + 1, looks + 1]);
  // The regular round reads once more without another look, so the wish for one has not stuck.
  await pass(15_000);
  expect(app.counts('getBalances', 'syncNow')).toEqual([reads + 2, looks + 1]);
});

// A repeated synced status without news causes no read, one with news causes one.
test("the wallet's news are read at once, and only once when the user has asked for them", async () => {
  const home = await openHome(bitcoin);
  const reads = async (happen: () => void) => {
    const [before = 0] = app.counts('getBalances');
    happen();
    await pass(0);
    return (app.counts('getBalances')[0] ?? 0) - before;
  };
  expect(await reads(() => app.wallet.emit(synced))).toBe(0);
  expect(await reads(() => app.wallet.emit(SyncedSyncStatus.withNews))).toBe(1);
  // The look itself now brings news while the user's own request is running. Both are reasons to
  // read, yet there must be one read and not two.
  vi.spyOn(app.wallet, 'syncNow').mockImplementation(async () => app.wallet.emit(SyncedSyncStatus.withNews));
  expect(await reads(() => home.add(new WalletHomeResyncRequested()))).toBe(1);
});

// No time passes here, so the change of visibility itself has to bring the reading and not the
// 15-second round.
test('a token that was just added shows as soon as the user comes back from there', async () => {
  const home = await openHome(ethereum);
  const token = new Asset({ id: 'ethereum:token', ticker: 'TOK', name: 'Token', decimals: 6 });
  app.wallet.setBalance(5n, token);
  await app.visibility.setEnabled(token.id, true);
  await pass(0);
  expect(home.state.whitelistedAssets.map(({ asset }) => asset.id)).toContain(token.id);
});

test('a look at the chain that takes long or fails keeps nobody from what the wallet knows', async () => {
  const home = await openHome(bitcoin);
  app.wallet.setBalance(5n);
  // This look never ends. The home waits 10 seconds for it and then reads the wallet anyway:
  // nothing at 9,999 ms, the 5 units at 10,000.
  app.wallet.holdNext('syncNow');
  home.add(new WalletHomeRefreshed({ syncFirst: true }));
  await pass(9_999);
  expect(home.state.holdsFunds).toBe(false);
  await pass(1);
  expect(home.state.holdsFunds).toBe(true);

  app.wallet.setBalance(0n);
  // A look that fails at once costs no waiting. The read follows straight away and finds the
  // balance back at 0.
  app.wallet.failNext('syncNow', offline);
  home.add(new WalletHomeRefreshed({ syncFirst: true }));
  await pass(0);
  expect(home.state.holdsFunds).toBe(false);
});

// Three ways for a home to lose its wallet, all held to the same rule. Only the last needs the
// home itself.
test.each([
  ['another wallet opens', () => app.sessions.begin('other', FakeLifecycleWallet.opened(zano))],
  ['the app locks', () => app.sessions.lock()],
  ['the home goes', (home: WalletHomeBloc) => home.close()],
])('when %s, late answers change and store nothing, and nobody asks on', async (_, end) => {
  const home = await openHome(ethereum);
  const late = app.wallet.holdNext('getBalances');
  app.wallet.setBalance(5n);
  // The regular round starts a read that hangs, so there is an answer under way when the end
  // comes.
  await pass(15_000);
  const { state } = home;
  // A copy, since the live map would change along with what is saved and the comparison would
  // prove nothing.
  const saved = new Map(app.preferences.saved);
  end(home);
  late.resolve();
  app.wallet.emit(new FailedSyncStatus());
  await pass(0);
  // Taken after the late answer and the failed status have been worked through. In the following
  // minute not one call may be added.
  const { length } = app.wallet.calls;
  await pass(60_000);
  // Compared by identity: even an equal state that was emitted anew would fail.
  expect(home.state).toBe(state);
  expect(new Map(app.preferences.saved)).toEqual(saved);
  expect(app.wallet.calls).toHaveLength(length);
});

test('a wallet that does not open is an error until it does, whatever can be read', async () => {
  app = newHome(monero);
  app.wallet.failNext('startSync', offline);
  const home = await loaded();
  const failure = new WalletFailure('Failed to open wallet');
  expect(home.state).toMatchObject({ status: 'error', failure });
  // Neither a refresh nor a return to the app lifts the error, nor does a minute of waiting.
  home.add(new WalletHomeRefreshed({ syncFirst: false }));
  home.add(new WalletHomeResumed());
  await pass(60_000);
  expect(home.state).toMatchObject({ status: 'error', balancesLive: false });

  home.add(new WalletHomeLoadRequested());
  await pass(0);
  expect(home.state).toMatchObject({ status: 'loaded', balancesLive: true });
  // One failed start and one from the new load request. What happened in between started nothing.
  expect(app.counts('startSync')).toEqual([2]);
  app.wallet.setBalance(5n);
  await pass(15_000);
  expect(home.state.holdsFunds).toBe(true);
});

// Nothing is asked of the home after the failure. The wallet's own status has to be enough.
test('a wallet that syncs after all ends the error by itself', async () => {
  app = newHome(monero);
  app.wallet.failNext('startSync', offline);
  const home = await loaded();
  app.wallet.emit(synced);
  await pass(0);
  expect(home.state).toMatchObject({ status: 'loaded', balancesLive: true });
});

test('after the end of its engine the wallet is opened anew: once by itself, then when the user asks', async () => {
  const home = await openHome(zano);
  // A failed sync is no reason to open the wallet anew, only an engine that has stopped is.
  app.wallet.emit(new FailedSyncStatus('no node answers'));
  await pass(0);
  expect(app.reopening.count).toBe(0);

  const failure = new WalletFailure('no');
  app.reopening.result = fail(failure);
  app.wallet.emit(new EngineStoppedSyncStatus());
  await pass(0);
  expect([app.reopening.count, home.state.status, home.state.failure]).toEqual([1, 'error', failure]);
  // The reopening has failed, and the home doesn't try again by itself.
  await pass(50_000);
  expect(app.reopening.count).toBe(1);

  app.reopening.result = ok();
  home.add(new WalletHomeLoadRequested());
  await pass(0);
  // The user's request opens it a second time. The fake wallet still reports a stopped engine,
  // although the reopening says ok.
  expect(app.reopening.count).toBe(2);
  home.close();
  // A new home finds the engine stopped so soon after the last attempt that it shows the error and
  // doesn't reopen. This keeps an engine that dies at once from being opened in a loop.
  expect((await loaded()).state.status, 'it stopped again at once').toBe('error');
  expect(app.reopening.count).toBe(2);
  // After another minute a further home may try again, which makes the third attempt.
  await pass(60_000);
  await loaded();
  expect(app.reopening.count).toBe(3);
  expect(app.counts('startSync')).toEqual([0]);
});

test('the sync is started where it does not run, and left alone where it does', async () => {
  const home = await openHome(monero);
  // Gives the number of starts that one event causes, as the difference between the counts before
  // and after it.
  const starts = async (event: WalletHomeResumed | WalletHomeResyncRequested) => {
    const [before = 0] = app.counts('startSync');
    home.add(event);
    await pass(0);
    return (app.counts('startSync')[0] ?? 0) - before;
  };
  // Both events follow the same rule: none while the sync is running, one after it has failed.
  for (const event of [new WalletHomeResumed(), new WalletHomeResyncRequested()]) {
    app.wallet.emit(new SyncingSyncStatus({ current: 1, target: 2 }));
    expect(await starts(event)).toBe(0);
    app.wallet.emit(new FailedSyncStatus());
    expect(await starts(event)).toBe(1);
  }
});

test('the signs of a resync and of a return go when it ends, also with an error', async () => {
  const home = await openHome(monero);
  // The constant assertion keeps the names of the two flags as literal types, so they can index
  // the state.
  for (const [event, sign] of [
    [new WalletHomeResyncRequested(), 'isRefreshing'],
    [new WalletHomeResumed(), 'isReconnecting'],
  ] as const) {
    app.wallet.emit(new FailedSyncStatus());
    // The held start keeps the sign up long enough to be seen. Rejecting it shows that an error
    // takes the sign down as well.
    const start = app.wallet.holdNext('startSync');
    home.add(event);
    await pass(0);
    expect(home.state[sign]).toBe(true);
    start.reject(offline);
    await pass(0);
    expect(home.state[sign]).toBe(false);
  }
});

// For 15 seconds of scanning neither the regular round nor the user's resync may reach the engine.
test('a Zano engine that syncs is asked nothing; once it has, all is read and the restore is over', async () => {
  app = newHome(zano);
  await app.registry.add({
    id: app.walletId,
    coin: zano,
    displayName: 'Zano',
    createdAt: 1,
    restorePending: true,
  });
  app.wallet.isRestoreScanActive = true;
  app.wallet.emit(new ScanningSyncStatus(0.5, false));
  const home = await loaded();
  home.add(new WalletHomeResyncRequested());
  await pass(15_000);
  expect(app.counts('getBalances', 'getTransfersPage')).toEqual([0, 0]);
  // Before anything has been read, the two assets stand there with 0 units, in this order.
  expect([...home.state.balances.values()].map(({ asset, total }) => [asset, total])).toEqual([
    [VerifiedAssets.tdUsd, 0n],
    [VerifiedAssets.zano, 0n],
  ]);
  app.wallet.emit(synced);
  await pass(0);
  expect(home.state.balancesLive).toBe(true);
  expect(app.registry.byId(app.walletId)?.restorePending).toBe(false);
  // The second synced status brings no news, so the counts stay at one read each. The first has
  // also cleared restorePending.
  app.wallet.emit(synced);
  await pass(0);
  expect(app.counts('getBalances', 'getTransfersPage')).toEqual([1, 1]);
});

test('how long money stays locked counts from its last confirmation, also over a restart', async () => {
  app = newHome(zano);
  app.wallet.emit(synced);
  app.wallet.transfers = [transfer('a', { confirmations: 3 }), transfer('b', { confirmations: 9 })];
  // The moment at which 3 and 9 confirmations are first seen. It must neither move with later
  // rounds that find the same numbers, nor with a new home.
  const since = new Date(app.clock.now());
  const first = await loaded();
  await pass(45_000);
  expect(first.state.recentTransfersSampledAt).toEqual(since);
  first.close();
  const second = await loaded();
  expect(second.state.recentTransfersSampledAt).toEqual(since);
  // A changed number of confirmations, here from 3 to 4, starts the count again at the time of
  // that round.
  app.wallet.transfers = [transfer('a', { confirmations: 4 }), transfer('b')];
  await pass(15_000);
  expect(second.state.recentTransfersSampledAt).toEqual(new Date(app.clock.now()));
});

test.each([solana, zcash])('the home of %s begins with all that it showed last', async (coin) => {
  app = newHome(coin);
  const { prices, wallet } = app;
  prices.usd.set(nativeAsset(coin).id, 20);
  // Of 500,000 units 300,000 are unlocked. The other 200,000 are two fifths, hence the 40% below.
  wallet.setBalance(500_000n, nativeAsset(coin), 300_000n);
  wallet.transfers = [transfer('a')];
  wallet.pools.set('transparent', 200_000n);
  wallet.migration = new PoolMigrationStatus({ notesLeft: 3, progress: 0.4, amountLeft: 7n });
  const stakes = new StakingSnapshot({ positions: [], minimum: null, readAt: null, epochEndsAt: null });
  vi.spyOn(stakes, 'staked', 'get').mockReturnValue(3n);
  wallet.stakes = stakes;
  wallet.emit(synced);
  const before = await loaded();
  const shown = ({ state }: WalletHomeBloc) => {
    const { migration, offersShield, recentTransfers, stakedBalance, usdPrices } = state;
    const lock = state.lockedBalance?.lockedShareText;
    return { lock, migration, offersShield, recentTransfers, stakedBalance, usdPrices };
  };
  expect(shown(before).lock).toBe('40%');
  // Opened without a load request, so all that is compared here comes from the store.
  expect(shown(app.open())).toEqual(shown(before));
  // Remembered prices are too old after two days and are left out.
  app.clock.advance(2 * 24 * 3_600_000);
  expect(app.open().state.usdPrices.size).toBe(0);
});

test('balances are remembered only once the wallet has synced', async () => {
  app = newHome(bitcoinCash);
  app.wallet.setBalance(5n);
  // The wallet has been read but has not reported a sync, so its 5 units may still be incomplete
  // and aren't stored.
  await loaded();
  expect(app.snapshots.readBalances(app.walletId)).toBeNull();
  app.wallet.emit(synced);
  await pass(0);
  expect(app.snapshots.readBalances(app.walletId)?.get('bitcoincash:native')?.total).toBe(5n);
});

test('the age of what is remembered counts from the last look with a network', async () => {
  await openHome(monero);
  const syncedAt = () => app.snapshots.readSyncedAt(app.walletId);
  expect(syncedAt()).toEqual(new Date(app.clock.now()));
  // With a network the remembered time moves along with the rounds and reaches the present.
  await pass(60_000);
  const lastOnline = new Date(app.clock.now());
  expect(syncedAt()).toEqual(lastOnline);
  // Five minutes of rounds without a network leave the time where it was, though the wallet can
  // still be read.
  app.network.change('none');
  await pass(300_000);
  expect(syncedAt()).toEqual(lastOnline);
});

test('one request for prices at a time, and none that comes back is forgotten', async () => {
  const home = await openHome(solana);
  const { prices } = app;
  // Holds the open requests. Each shift answers the oldest, so the test decides when prices
  // arrive.
  const answers: ((prices: ReadonlyMap<string, number>) => void)[] = [];
  prices.asked = [];
  prices.usdPrices = (assets) => {
    prices.asked.push(assets.map(({ id }) => id));
    return new Promise((resolve) => answers.push(resolve));
  };
  await pass(15_000);
  // The new token needs a price while the first request is still open. In the next 45 seconds no
  // second one may go out.
  app.wallet.setBalance(1n, VerifiedAssets.usdcOnSolana);
  await pass(45_000);
  expect(prices.asked).toEqual([['solana:native']]);
  // The answer frees the way, and the waiting request follows at once with both ids.
  answers.shift()?.(new Map([['solana:native', 150]]));
  await pass(0);
  expect(prices.asked.slice(1)).toEqual([['solana:native', VerifiedAssets.usdcOnSolana.id]]);
  // This answer names only the token. The 150 from before has to stay, so the prices are merged
  // and not replaced.
  answers.shift()?.(new Map([[VerifiedAssets.usdcOnSolana.id, 1]]));
  await pass(0);
  expect([...home.state.usdPrices.values()]).toEqual([150, 1]);
  expect(prices.asked).toHaveLength(2);
});
