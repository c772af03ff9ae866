import { assetForId } from '#/core/assets/asset_for_id';
import { type Failure, WordedFailure } from '#/core/error/failures';
import { ok, type Result } from '#/core/error/result';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { transferStatus } from '#/core/wallet/transfer_status';
import type { TransfersPage } from '#/core/wallet/wallet_capabilities';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { type GetTransactions, historyPageSize } from '#/core/wallet_data/get_transactions';
import { GetTransactionsParams } from '#/core/wallet_data/get_transactions_params';
import { HistoryMessages } from '#/l10n/history_messages';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { dedupeTransfers, transferKey } from './dedupe_transfers';
import {
  type HistoryEvent,
  HistoryNextPageRequested,
  HistoryRefreshed,
  HistoryStarted,
  HistorySyncStatusChanged,
} from './history_event';
import { HistoryState } from './history_state';

interface HistoryParts {
  readonly getTransactions: Pick<GetTransactions, 'call'>;
  readonly wallet: Pick<WalletBase, 'currentSyncStatus' | 'hasSyncedThisSession' | 'syncStatus'>;
  /** What the wallet showed last. It stays until the first page has been read. */
  readonly savedTransfers: readonly WalletTransfer[];
}

type Emit = Emitter<HistoryState>;

/** The transfers of the open wallet, as far as somebody has looked back. It belongs to one session. */
export class HistoryBloc extends Bloc<HistoryEvent, HistoryState> {
  readonly #getTransactions: HistoryParts['getTransactions'];
  readonly #cancelSync: Cancel;
  #showsSavedTransfers: boolean;
  #isFirstPageInFlight = false;
  /** How often the rows have been replaced. An older page doesn't follow on rows that came after it was asked for. */
  #replacements = 0;
  #newestPageRead: Promise<void> = Promise.resolve();

  constructor({ getTransactions, wallet, savedTransfers }: HistoryParts) {
    super(
      new HistoryState({
        status: savedTransfers.length > 0 ? 'loaded' : 'initial',
        transfers: dedupeTransfers(savedTransfers),
        nextOffset: historyPageSize,
        hasReachedEnd: false,
        newTxIds: new Set(),
        failure: null,
        syncStatus: wallet.currentSyncStatus,
        hasSyncedOnce: wallet.hasSyncedThisSession,
      }),
    );
    this.#getTransactions = getTransactions;
    this.#showsSavedTransfers = savedTransfers.length > 0;
    this.on(HistoryStarted, (_, emit) => this.#start(emit));
    this.on(HistoryRefreshed, (_, emit) => this.#refresh(emit));
    this.on(HistoryNextPageRequested, (_, emit) => this.#loadNextPage(emit));
    this.on(HistorySyncStatusChanged, ({ status }, emit) => this.#followSync(status, emit));
    this.#cancelSync = wallet.syncStatus.listen((status) =>
      this.add(new HistorySyncStatusChanged({ status })),
    );
  }

  override close(): void {
    this.#cancelSync();
    super.close();
  }

  /**
   * Resolves when the read of the newest rows that runs now has ended, well or not. No state tells that for certain,
   * as one that equals the last is not emitted.
   */
  get newestPageRead(): Promise<void> {
    return this.#newestPageRead;
  }

  #start(emit: Emit): Promise<void> | void {
    if (this.#isFirstPageInFlight) {
      return;
    }
    const status = this.state.transfers.length > 0 ? 'refreshing' : 'loading';
    emit(this.state.copyWith({ status, failure: null }));
    return this.#track(this.#readFirstPage(emit));
  }

  #refresh(emit: Emit): Promise<void> | void {
    if (this.#isFirstPageInFlight) {
      return;
    }
    const { status } = this.state;
    const isFirst = status === 'error' || status === 'initial' || this.#showsSavedTransfers;
    return this.#track(isFirst ? this.#readFirstPage(emit) : this.#readNewRows(emit));
  }

  #track(read: Promise<void>): Promise<void> {
    this.#newestPageRead = read;
    return read;
  }

  async #readFirstPage(emit: Emit): Promise<void> {
    this.#isFirstPageInFlight = true;
    const page = await this.#read(0).finally(() => {
      this.#isFirstPageInFlight = false;
    });
    if (!page.ok) {
      const status = this.state.transfers.length > 0 ? 'loaded' : 'error';
      emit(this.state.copyWith({ status, failure: page.failure }));
      return;
    }
    this.#showsSavedTransfers = false;
    this.#replaceRows(page.value, new Set(), emit);
  }

  async #readNewRows(emit: Emit): Promise<void> {
    const { transfers: before } = this.state;
    emit(this.state.copyWith({ status: 'refreshing', failure: null }));
    const page = await this.#readUpTo(before, emit);
    if (!page.ok) {
      emit(this.state.copyWith({ status: 'loaded', failure: page.failure }));
      return;
    }
    const known = new Set(before.map(({ txId }) => txId));
    const received = page.value.transfers.filter(({ incoming, txId }) => incoming && !known.has(txId));
    const newTxIds = new Set(received.map(({ txId }) => txId));
    const { transfers } = this.state;
    if (transfers.length === 0) {
      this.#replaceRows(page.value, newTxIds, emit); // Below an empty list there may be older rows now.
    } else {
      const merged = dedupeTransfers([...page.value.transfers, ...withoutLost(transfers, page.value)]);
      emit(
        this.state.copyWith({
          status: 'loaded',
          transfers: merged,
          newTxIds,
          failure: failureOf(page.value),
        }),
      );
    }
  }

  #replaceRows(page: TransfersPage, newTxIds: ReadonlySet<string>, emit: Emit): void {
    const { transfers, hasOlder } = page;
    this.#replacements += 1;
    emit(
      this.state.copyWith({
        status: 'loaded',
        transfers: dedupeTransfers(transfers),
        nextOffset: historyPageSize,
        hasReachedEnd: !hasOlder,
        newTxIds,
        failure: failureOf(page),
      }),
    );
  }

  /**
   * Reads on until a page holds a row that was final before, or the last one: no new row is left out above it, and all
   * that still count their confirmations have been read anew.
   */
  async #readUpTo(rows: readonly WalletTransfer[], emit: Emit): Promise<Result<TransfersPage>> {
    const final = rows.filter(isFinal);
    const known = new Set((final.length > 0 ? final : rows.slice(-1)).map(transferKey));
    const transfers: WalletTransfer[] = [];
    let isOutdated = false;
    for (let offset = 0; ; offset += historyPageSize) {
      const page = await this.#read(offset);
      if (!page.ok) {
        return page;
      }
      const { hasOlder } = page.value;
      transfers.push(...page.value.transfers);
      isOutdated ||= page.value.isOutdated === true;
      const isJoined = known.size === 0 || page.value.transfers.some((row) => known.has(transferKey(row)));
      if (!hasOlder || isJoined || emit.isDone) {
        return ok({ transfers, hasOlder, isOutdated });
      }
    }
  }

  /** Rows that are new since the last page moved the others back: a page that holds none but known ones is passed. */
  async #loadNextPage(emit: Emit): Promise<void> {
    if (this.state.status !== 'loaded' || this.state.hasReachedEnd) {
      return;
    }
    let { nextOffset } = this.state;
    const replacements = this.#replacements;
    emit(this.state.copyWith({ status: 'loadingMore', failure: null }));
    while (!emit.isDone) {
      const page = await this.#read(nextOffset);
      if (this.#replacements !== replacements) {
        return;
      }
      if (!page.ok) {
        emit(this.state.copyWith({ status: 'loaded', nextOffset, failure: page.failure }));
        return;
      }
      nextOffset += historyPageSize;
      const transfers = dedupeTransfers([...this.state.transfers, ...page.value.transfers]);
      const hasReachedEnd = !page.value.hasOlder;
      if (hasReachedEnd || transfers.length > this.state.transfers.length) {
        emit(this.state.copyWith({ status: 'loaded', transfers, nextOffset, hasReachedEnd }));
        return;
      }
    }
  }

  #followSync(syncStatus: SyncStatus, emit: Emit): void {
    const isSynced = syncStatus instanceof SyncedSyncStatus;
    const hasBecomeSynced = isSynced && !(this.state.syncStatus instanceof SyncedSyncStatus);
    emit(this.state.copyWith({ syncStatus, hasSyncedOnce: this.state.hasSyncedOnce || isSynced }));
    const { status, transfers } = this.state;
    const hasNews = (isSynced && syncStatus.hasNews) || (hasBecomeSynced && transfers.length === 0);
    if (isSynced && (status === 'initial' || status === 'error')) {
      this.add(new HistoryStarted());
    } else if (hasNews && status === 'loaded') {
      this.add(new HistoryRefreshed());
    }
  }

  #read(offset: number): Promise<Result<TransfersPage>> {
    return this.#getTransactions.call(new GetTransactionsParams({ offset }));
  }
}

/** Rows from before say nothing of what has come since, and people have to know that. */
function failureOf({ isOutdated }: TransfersPage): Failure | null {
  return isOutdated ? new WordedFailure(HistoryMessages.outdated) : null;
}

/** A payment that waited and isn't among the rows read anew never came about: the chain has refused or forgotten it. */
function withoutLost(rows: readonly WalletTransfer[], read: TransfersPage): readonly WalletTransfer[] {
  const known = new Set(read.transfers.map(transferKey));
  const isKnown = (row: WalletTransfer) => known.has(transferKey(row));
  const end = read.hasOlder ? rows.findLastIndex(isKnown) : rows.length;
  return rows.filter((row, at) => at > end || row.confirmations > 0 || isKnown(row));
}

function isFinal({ confirmations, assetId }: WalletTransfer): boolean {
  return confirmations > 0 && transferStatus(confirmations, assetForId(assetId)) === 'confirmed';
}

export const historyBlocToken = token<HistoryBloc>('HistoryBloc');
