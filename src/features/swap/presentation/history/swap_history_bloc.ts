import type { WalletRegistry } from '#/core/registry/wallet_registry';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { swapAssetForKey } from '#/core/swaps/swap_asset_for_key';
import type { SwapHistoryEntry } from '#/core/swaps/swap_history_entry';
import type { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { AppLogger } from '#/core/utils/logger';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import { moreExactAmount } from '../../domain/amounts/more_exact_amount';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { statusAfter } from '../../domain/orders/status_after';
import { bridgeProviderId, dollarServiceName, nativeProviderId } from '../../domain/swap_provider';
import type { GetProviderSwapStatus } from '../../domain/use_cases/get_provider_swap_status';
import type { GetSwapProviders } from '../../domain/use_cases/get_swap_providers';
import { notedDeposit } from '../flow/swap_records';
import { type SwapHistoryEvent, SwapHistoryRefreshed, SwapHistoryStarted } from './swap_history_event';
import { SwapHistoryRow } from './swap_history_row';
import { SwapHistoryState } from './swap_history_state';

/** A private payment that nobody has paid by then never will be: no wallet sends its deposit so late. */
const unpaidLifeMs = 86_400_000;
/** Coins that reach an order after its end are seen for so long. */
const afterlifeMs = 7 * 86_400_000;

interface SwapHistoryParts {
  /** Of the profile in which the screen was opened, whichever is loaded by now. */
  readonly history: SwapHistoryStore;
  readonly registry: Pick<WalletRegistry, 'byId'>;
  readonly sessions: Pick<WalletSessionManager, 'generation' | 'unlockedWith' | 'wallet' | 'walletId'>;
  readonly getStatus: Pick<GetProviderSwapStatus, 'call'>;
  readonly getProviders: Pick<GetSwapProviders, 'call'>;
  readonly clock: { now(): number };
}

/** All swaps and private payments, and what became of those that are still open. */
export class SwapHistoryBloc extends Bloc<SwapHistoryEvent, SwapHistoryState> {
  readonly #parts: SwapHistoryParts;
  readonly #generation: number;
  #providerNames: ReadonlyMap<string, string> | null = null;

  constructor(parts: SwapHistoryParts) {
    super(SwapHistoryState.initial);
    this.#parts = parts;
    this.#generation = parts.sessions.generation;
    this.on(SwapHistoryStarted, (_, emit) => {
      emit(this.state.copyWith({ status: 'loading' }));
      return this.#load(emit);
    });
    this.on(SwapHistoryRefreshed, (_, emit) => this.#load(emit));
  }

  async #load(emit: Emitter<SwapHistoryState>): Promise<void> {
    emit(this.state.copyWith({ refreshing: true }));
    await this.#askWallet();
    const names = await this.#namesOfProviders();
    if (this.#isOver(emit)) {
      return;
    }
    const rows = this.#visibleEntries.map((entry) => this.#rowOf(entry, names));
    const open = rows.filter(({ entry }) => entry.route === 'cross' && this.#canChange(entry));
    emit(new SwapHistoryState({ status: 'loaded', rows, refreshing: open.length > 0 }));
    for (const { entry } of open) {
      const updated = await this.#poll(entry);
      if (this.#isOver(emit)) {
        return;
      }
      if (updated) {
        const renewed = this.state.rows.map((row) =>
          row.entry.id === updated.id
            ? row.copyWith({ entry: updated, to: swapAssetForKey(updated.toKey) })
            : row,
        );
        emit(this.state.copyWith({ rows: renewed }));
      }
    }
    emit(this.state.copyWith({ refreshing: false }));
  }

  /** The open wallet knows which of its deposits were cut short and left all the same, and which can't arrive any more. */
  async #askWallet(): Promise<void> {
    const { history, sessions } = this.#parts;
    const changed = history.read(sessions.walletId ?? '').flatMap((entry) => {
      const deposit = sessions.wallet?.whatBecameOf(entry.id);
      const depositTxId = deposit?.kind === 'unsent' ? '' : entry.depositTxId || (deposit?.txId ?? '');
      return depositTxId === entry.depositTxId ? [] : [entry.copyWith({ depositTxId })];
    });
    if (changed.length > 0) {
      await history
        .upsert(...changed)
        .catch((error) => AppLogger.w(`SwapHistory: deposits could not be written down: ${error}`));
    }
  }

  /** No late answer shows the swaps of one wallet in the session of another. */
  #isOver(emit: Emitter<SwapHistoryState>): boolean {
    return emit.isDone || this.#parts.sessions.generation !== this.#generation;
  }

  /** Only who has entered the PIN sees other wallets. */
  get #visibleEntries(): readonly SwapHistoryEntry[] {
    const { history, sessions } = this.#parts;
    if (sessions.unlockedWith === 'pin') {
      return history.readAll();
    }
    return sessions.walletId === null ? [] : history.read(sessions.walletId);
  }

  #canChange({ isOpen, status, updatedAt }: SwapHistoryEntry): boolean {
    const isRecent = this.#parts.clock.now() - updatedAt < afterlifeMs;
    return isOpen || (SwapOrderStatus.isGivenUp(status) && isRecent);
  }

  #rowOf(entry: SwapHistoryEntry, names: ReadonlyMap<string, string>): SwapHistoryRow {
    return new SwapHistoryRow({
      entry,
      providerName: names.get(entry.providerId) ?? entry.providerId,
      from: swapAssetForKey(entry.fromKey),
      to: swapAssetForKey(entry.toKey),
      wallet: this.#parts.registry.byId(entry.walletId),
    });
  }

  async #namesOfProviders(): Promise<ReadonlyMap<string, string>> {
    if (!this.#providerNames) {
      const result = await this.#parts.getProviders.call();
      if (!result.ok) {
        AppLogger.w(`SwapHistory: provider list unavailable: ${result.failure.message}`);
      }
      this.#providerNames = new Map([
        [nativeProviderId, dollarServiceName],
        [bridgeProviderId, dollarServiceName],
        ...(result.ok ? result.value.map(({ id, name }) => [id, name] as const) : []),
      ]);
    }
    return this.#providerNames;
  }

  /** Null: nothing is new. */
  async #poll({ depositTxId: paid, fromKey, id, orderId, providerId, toKey }: SwapHistoryEntry) {
    const { clock, getStatus, history, sessions } = this.#parts;
    const from = swapAssetForKey(fromKey);
    const to = swapAssetForKey(toKey);
    if (!from || !to) {
      return null;
    }
    const question = { provider: providerId, id: orderId, from, to, depositHash: paid || null };
    const answer = await getStatus.call(question);
    if (!answer.ok) {
      AppLogger.w(`SwapHistory: status poll failed for ${orderId}: ${answer.failure.message}`);
      return null;
    }
    // As it is now: its screen can have written a deposit meanwhile, or the user has cancelled it.
    const entry = history.byId(id);
    if (!entry || !this.#canChange(entry)) {
      return entry;
    }
    const now = clock.now();
    const isOver = entry.isOpen && isUnpaid(entry, answer.value) && now - entry.createdAt > unpaidLifeMs;
    const deposit = sessions.wallet?.whatBecameOf(id) ?? notedDeposit(entry, now);
    const order = { id: orderId, status: answer.value.status };
    const status = isOver ? 'expired' : statusAfter(entry.status, order, deposit);
    const amountTo = moreExactAmount(answer.value.amountTo, entry.amountTo, to);
    // Without it, the activity never says what a private payment that was cut short has paid for.
    const told = answer.value.depositHash.trim();
    const isOwn = entry.kind === 'privatePay' && !history.forDeposit(told);
    const depositTxId = entry.depositTxId || (isOwn ? told : '');
    const isKnown = status === entry.status && amountTo === entry.amountTo;
    if (isKnown && depositTxId === entry.depositTxId) {
      return entry;
    }
    // The dollar bridge can have paid out another asset, which is what the amount counts then.
    const settled = swapAssetForKey(answer.value.settledAssetKey ?? '');
    const toKeyNow = settled?.key ?? entry.toKey;
    const updated = entry.copyWith({
      status,
      amountTo,
      depositTxId,
      toKey: toKeyNow,
      updatedAt: now,
    });
    await history
      .upsert(updated)
      .catch((error) => AppLogger.w(`SwapHistory: ${orderId} could not be written down: ${error}`));
    return updated;
  }
}

function isUnpaid(
  { depositTxId, fromKey, isMadeHere, kind, providerId, status: before }: SwapHistoryEntry,
  { depositHash, status: said }: ProviderOrder,
): boolean {
  // A backup doesn't tell private payments from swaps, and nobody can pay or cancel here what came from one.
  const isPrivate =
    kind === 'privatePay' || (!isMadeHere && providerId === bridgeProviderId && fromKey === 'TDUSD:ZANO');
  const isWaiting = SwapOrderStatus.after(before, said) === 'waiting';
  return isPrivate && depositTxId === '' && isWaiting && depositHash.trim() === '';
}

export const swapHistoryBlocToken = token<SwapHistoryBloc>('SwapHistoryBloc');
