/*
 * Drives HistoryBloc for each coin type against a fake wallet, with the real session manager,
 * repository and GetTransactions in between. Tests change wallet.transfers between reads to play a
 * chain that moves on, or make the next read fail or wait. The helpers add an event and then wait
 * for its end: on newestPageRead for the newest rows, on the status for older pages. A page spans
 * ten rows, so offsets go 0, 10, 20.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { NetworkFailure } from '#/core/error/failures';
import { SessionEngineOps } from '#/core/session/session_engine_ops';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { ConnectingSyncStatus, SyncedSyncStatus, SyncingSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { GetTransactions } from '#/core/wallet_data/get_transactions';
import { HistoryRepositoryImpl } from '#/core/wallet_data/history_repository_impl';
import { HistoryBloc } from './history_bloc';
import { HistoryNextPageRequested, HistoryRefreshed, HistoryStarted } from './history_event';

/**
 * What the wallet throws arrives in the state as the failure with the same message.
 */
const offline = new NetworkException('no route');
const offlineFailure = new NetworkFailure('no route');

describe.each(CoinType.values)('$name', (coin) => {
  let wallet: FakeLifecycleWallet;
  let session: WalletSessionManager;
  beforeEach(() => {
    wallet = FakeLifecycleWallet.opened(coin);
    session = new WalletSessionManager();
    // Pages are read through this session, while the bloc gets the wallet itself only for its sync
    // status.
    session.begin('wallet', wallet);
  });

  // The number serves as id, amount and time at once, so rows built from the same number are equal
  // and a higher one is newer. The 100 confirmations have to count as final for every coin, as
  // that is where a refresh stops reading.
  const row = (number: number, changes: Partial<WalletTransfer> = {}) =>
    new WalletTransfer({
      txId: `tx ${number}`,
      assetId: nativeAsset(coin).id,
      amount: BigInt(number),
      incoming: true,
      confirmations: 100,
      timestamp: new Date(number),
      ...changes,
    });
  /** Newest first, as wallets give them. */
  const rows = (newest: number, oldest = 1) =>
    Array.from({ length: newest - oldest + 1 }, (_, index) => row(newest - index));

  function open(savedTransfers: readonly WalletTransfer[] = []): HistoryBloc {
    const repository = new HistoryRepositoryImpl({
      engine: new SessionEngineOps(session),
      cache: { upsertTransfers: async () => {} },
      session,
      clock: { now: () => 0 },
    });
    return new HistoryBloc({ getTransactions: new GetTransactions(repository), wallet, savedTransfers });
  }
  // Adding the event runs its handler up to the first await, so newestPageRead is already the
  // promise of this read on the next line.
  async function started(): Promise<HistoryBloc> {
    const bloc = open();
    bloc.add(new HistoryStarted());
    await bloc.newestPageRead;
    return bloc;
  }
  // While a first page is being read the event is ignored, and this waits for that read instead.
  async function refresh(bloc: HistoryBloc): Promise<void> {
    bloc.add(new HistoryRefreshed());
    await bloc.newestPageRead;
  }
  async function loadNextPage(bloc: HistoryBloc): Promise<void> {
    bloc.add(new HistoryNextPageRequested());
    // The status leaves 'loaded' as soon as the event is added, so this can't pass on the state
    // from before. At the end of the list the event changes nothing and this returns at once.
    await vi.waitFor(() => expect(bloc.state.status).toBe('loaded'));
  }
  const readOffsets = () =>
    wallet.calls.flatMap(([name, page]) =>
      name === 'getTransfersPage' ? (page as { offset: number }).offset : [],
    );

  test('pages follow each other to the end, which may come with a full page', async () => {
    wallet.transfers = rows(20);
    const bloc = await started();
    expect(bloc.state).toMatchObject({ status: 'loaded', transfers: rows(20, 11), hasReachedEnd: false });
    await loadNextPage(bloc);
    expect(bloc.state).toMatchObject({ transfers: rows(20), hasReachedEnd: true });
    bloc.add(new HistoryNextPageRequested());
    expect(bloc.state.status).toBe('loaded');
    // The second page holds ten rows and is still the last, so the third request must not reach
    // the wallet.
    expect(readOffsets()).toEqual([0, 10]);
  });

  test('a page that is short or empty, because the wallet leaves some out, is not the end', async () => {
    wallet.transfers = rows(35);
    // Bound before the spy takes its place, or the mock below would call itself.
    const read = wallet.getTransfersPage.bind(wallet);
    vi.spyOn(wallet, 'getTransfersPage').mockImplementation(async (page) => {
      const { transfers, hasOlder } = await read(page);
      return { transfers: transfers.filter(({ amount }) => amount > 30n || amount < 10n), hasOlder };
    });
    const bloc = await started();
    expect(bloc.state).toMatchObject({ transfers: rows(35, 31), hasReachedEnd: false });
    // Offset 0 gave 35 to 31. Offset 10 covers 25 to 16 and gives nothing, so the bloc goes on to
    // offset 20, where 9 to 6 are left. Rows 5 to 1 are still to come.
    await loadNextPage(bloc);
    expect(bloc.state).toMatchObject({
      transfers: [...rows(35, 31), ...rows(9, 6)],
      nextOffset: 30,
      hasReachedEnd: false,
    });
  });

  test('a refresh leaves no hole, however many rows are new, and marks those that came in', async () => {
    wallet.transfers = rows(15);
    const bloc = await started();
    const sent = row(40, { incoming: false });
    wallet.transfers = [sent, ...rows(39)];
    await refresh(bloc);
    // Pages are read until one holds a final row from before: 40 to 31, 30 to 21, then 20 to 11
    // with row 15 in it. The old rows 10 to 6 are kept below them.
    expect(bloc.state.transfers).toEqual([sent, ...rows(39, 6)]);
    // Row 40 is new as well, but outgoing, and so isn't marked.
    expect(bloc.state.newTxIds).toEqual(new Set(rows(39, 16).map(({ txId }) => txId)));

    // The old rows lie further back now: pages that bring nothing are passed.
    await loadNextPage(bloc);
    // A refresh leaves nextOffset at 10. Offsets 10 and 20 bring only known rows, and 30 brings 5
    // to 1 and the end.
    expect(bloc.state).toMatchObject({ transfers: [sent, ...rows(39)], nextOffset: 40, hasReachedEnd: true });

    await refresh(bloc);
    expect(bloc.state.newTxIds).toEqual(new Set());
  });

  // Gives copies, so the rows that the bloc already holds keep their old count.
  const set = (confirmations: number, some: readonly WalletTransfer[]) =>
    some.map((one) => one.copyWith({ confirmations }));

  test('rows that the wallet knows from before are told as such, until it can ask again', async () => {
    wallet.transfers = rows(3);
    const bloc = await started();
    const outdated = { transfers: rows(3), hasOlder: false, isOutdated: true };
    vi.spyOn(wallet, 'getTransfersPage').mockResolvedValueOnce(outdated);
    await refresh(bloc);
    expect(bloc.state).toMatchObject({
      transfers: rows(3),
      failure: { message: expect.stringContaining("can't be listed right now") },
    });
    // The mocked answer was good for one call, so this read reaches the fake wallet again.
    await refresh(bloc);
    expect(bloc.state.failure).toBeNull();
  });

  test('a refresh reads down to where all was final, past a payment that waits above the new ones', async () => {
    wallet.transfers = [...set(0, rows(25, 12)), ...rows(11)];
    const bloc = await started();
    await loadNextPage(bloc);
    wallet.transfers = [...set(0, [row(25)]), ...set(1, rows(40, 26)), ...set(2, rows(24, 12)), ...rows(11)];
    await refresh(bloc);
    // Row 25 was shown before but never final, so it doesn't stop the refresh. The third page
    // does, ending with row 11, which was. Those 30 rows and the old 10 to 6 make 35.
    expect(bloc.state.transfers).toEqual(wallet.transfers.slice(0, 35));
  });

  test('a refresh reads all rows anew while none is final', async () => {
    wallet.transfers = set(0, rows(15));
    const bloc = await started();
    await loadNextPage(bloc);
    wallet.transfers = set(5, rows(15));
    // With no final row to stop at, the last one shown is the mark: row 1, on the second page.
    await refresh(bloc);
    expect(bloc.state.transfers).toEqual(wallet.transfers);
  });

  test('a refresh takes over confirmations, and a fee that only the older row knew', async () => {
    wallet.transfers = [row(2, { confirmations: 0, incoming: false, feeAtomic: 7n }), row(1)];
    const bloc = await started();
    const confirmed = row(2, { confirmations: 3, incoming: false });
    wallet.transfers = [confirmed, row(1)];
    await refresh(bloc);
    expect(bloc.state.transfers).toEqual([confirmed.copyWith({ feeAtomic: 7n }), row(1)]);
  });

  test('a payment that never came about goes with the next refresh', async () => {
    const waiting = row(26, { confirmations: 0, incoming: false });
    wallet.transfers = [waiting, ...rows(25)];
    const bloc = await started();
    wallet.transfers = rows(25);
    await refresh(bloc);
    // Row 26 has no confirmations and lies within the stretch read anew without being found there,
    // so it is dropped. A confirmed row would stay.
    expect(bloc.state.transfers).toEqual(rows(25, 16));
  });

  test('what comes into an empty list can be followed back to its beginning', async () => {
    const bloc = await started();
    expect(bloc.state).toMatchObject({ status: 'loaded', transfers: [], hasReachedEnd: true });
    wallet.transfers = rows(12);
    // Becoming synced while the list is empty is enough for a refresh, which replaces the rows and
    // so opens the way to older ones again.
    wallet.emit(SyncedSyncStatus.instance);
    await vi.waitFor(() => expect(bloc.state.transfers).toEqual(rows(12, 3)));
    expect(bloc.state.newTxIds.size).toBe(10);
    await loadNextPage(bloc);
    expect(bloc.state).toMatchObject({ transfers: rows(12), hasReachedEnd: true });
  });

  test('saved rows show until the first read succeeds, and then go', async () => {
    const saved = [row(99)];
    const bloc = open(saved);
    expect(bloc.state).toMatchObject({ status: 'loaded', transfers: saved });
    wallet.transfers = rows(2);
    // Fails two reads: that of HistoryStarted and that of the first refresh below.
    wallet.failNext('getTransfersPage', offline, 2);
    bloc.add(new HistoryStarted());
    expect(bloc.state.status).toBe('refreshing');
    await bloc.newestPageRead;
    expect(bloc.state).toMatchObject({ status: 'loaded', transfers: saved, failure: offlineFailure });

    // The same failure again is no new state, and yet the read has ended.
    await refresh(bloc);
    await refresh(bloc);
    // As long as saved rows show, a refresh counts as a first read: it replaces them and marks
    // nothing as new.
    expect(bloc.state).toMatchObject({ transfers: rows(2), newTxIds: new Set(), failure: null });
  });

  test('an older page that comes after the saved rows have gone leaves no hole below the first', async () => {
    wallet.transfers = rows(35);
    wallet.failNext('getTransfersPage', offline);
    const bloc = open(rows(35, 26));
    await refresh(bloc);
    await loadNextPage(bloc);
    // Holds the older page at offset 20, while the refresh after it reads offset 0 freely and
    // replaces the rows.
    const reading = wallet.holdNext('getTransfersPage');
    bloc.add(new HistoryNextPageRequested());
    await refresh(bloc);
    reading.resolve();
    await loadNextPage(bloc);
    // Rows 15 to 6 from the held page are thrown away. Put below row 26 they would have hidden
    // that 25 to 16 are missing.
    expect(bloc.state).toMatchObject({ transfers: rows(35, 16), nextOffset: 20 });
  });

  test('no failure takes rows away, and a later try goes on where it was', async () => {
    wallet.transfers = rows(25);
    const bloc = await started();
    wallet.failNext('getTransfersPage', offline);
    await loadNextPage(bloc);
    // The offset moves on only after a page has been read, so the next try asks for 10 again.
    expect(bloc.state).toMatchObject({ transfers: rows(25, 16), nextOffset: 10, failure: offlineFailure });
    wallet.failNext('getTransfersPage', offline);
    await refresh(bloc);
    expect(bloc.state).toMatchObject({
      status: 'loaded',
      transfers: rows(25, 16),
      failure: offlineFailure,
    });
    await loadNextPage(bloc);
    expect(bloc.state).toMatchObject({ transfers: rows(25, 6), failure: null });
  });

  test('without rows a failure is an error, until the wallet has synced', async () => {
    wallet.transfers = rows(1);
    wallet.failNext('getTransfersPage', offline);
    const bloc = await started();
    expect(bloc.state).toMatchObject({ status: 'error', failure: offlineFailure, hasSyncedOnce: false });
    wallet.emit(ConnectingSyncStatus.instance);
    // In the 'error' state any synced status starts the first read again, with or without news.
    wallet.emit(SyncedSyncStatus.instance);
    await vi.waitFor(() =>
      expect(bloc.state).toMatchObject({ status: 'loaded', transfers: rows(1), hasSyncedOnce: true }),
    );
    const syncing = new SyncingSyncStatus({ current: 1, target: 2 });
    wallet.emit(syncing);
    // Once set, hasSyncedOnce stays, even when the wallet falls back to syncing.
    await vi.waitFor(() => expect(bloc.state).toMatchObject({ syncStatus: syncing, hasSyncedOnce: true }));
  });

  test("the wallet's news are read at once", async () => {
    wallet.transfers = rows(1);
    const bloc = await started();
    wallet.transfers = rows(2);
    // The list has a row already, so becoming synced alone wouldn't cause a read; the news do.
    wallet.emit(SyncedSyncStatus.withNews);
    await vi.waitFor(() => expect(bloc.state.transfers).toEqual(rows(2)));
  });

  test('only one first read runs; whoever asks meanwhile waits for its end', async () => {
    wallet.transfers = rows(1);
    const reading = wallet.holdNext('getTransfersPage');
    const bloc = open();
    bloc.add(new HistoryStarted());
    expect(bloc.state.status).toBe('loading');
    bloc.add(new HistoryStarted());
    const refreshed = refresh(bloc);
    reading.resolve();
    await refreshed;
    expect(bloc.state.transfers).toEqual(rows(1));
    expect(readOffsets()).toEqual([0]);
  });

  test('a screen that has gone reads no further', async () => {
    wallet.transfers = rows(15);
    const bloc = await started();
    // None of these rows is known, so an open screen would read on page by page to the end.
    wallet.transfers = rows(99, 16);
    const reading = wallet.holdNext('getTransfersPage');
    const refreshed = refresh(bloc);
    bloc.close();
    reading.resolve();
    await refreshed;
    // One read for the start and one for the refresh, which stops after the held page because its
    // emitter is done.
    expect(readOffsets()).toEqual([0, 0]);
  });
});
