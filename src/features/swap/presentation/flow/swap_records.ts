import { SwapHistoryEntry, type SwapHistoryKind } from '#/core/swaps/swap_history_entry';
import type { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { AppLogger } from '#/core/utils/logger';
import type { SwapQuote } from '../../domain/native/swap_quote';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { nativeProviderId } from '../../domain/swap_provider';
import type { SwapSides } from '../../domain/swap_sides';

export interface SwapRecordsParts {
  /** Of the profile in which the screen was opened, whichever is loaded by now. */
  readonly history: SwapHistoryStore;
  readonly walletId: string;
  readonly clock: { now(): number };
  /** Left out: swaps. */
  readonly kind?: SwapHistoryKind;
}

/** The wallet's swaps as the device remembers them. */
export class SwapRecords {
  readonly #parts: SwapRecordsParts;

  constructor(parts: SwapRecordsParts) {
    this.#parts = parts;
  }

  get open(): SwapHistoryEntry | null {
    const { history, walletId } = this.#parts;
    return history.activeFor(walletId);
  }

  /** Throws when the device takes nothing: then the order must not be paid. */
  async begin({ from, to }: SwapSides, order: ProviderOrder): Promise<void> {
    const { history, kind = 'swap', walletId } = this.#parts;
    const now = this.#parts.clock.now();
    const entry = new SwapHistoryEntry({
      id: entryId(order.id),
      kind,
      walletId,
      route: 'cross',
      providerId: order.provider,
      fromKey: from.key,
      toKey: to.key,
      orderId: order.id,
      status: order.status,
      createdAt: now,
      updatedAt: now,
      amountFrom: order.amount,
      amountTo: order.amountTo,
      depositAddress: order.depositAddress,
      depositExtraId: order.depositExtraId,
    });
    try {
      await history.upsert(entry);
    } catch (error) {
      await this.end(order.id, 'failed'); // The app would remember it until its end, and return to it.
      throw error;
    }
  }

  /** A swap within Zano, which is done at once. */
  async writeNative({ from, to }: SwapSides, { receiveAmount, sendAmount }: SwapQuote, txId: string) {
    const { history, walletId } = this.#parts;
    const now = this.#parts.clock.now();
    await history.upsert(
      new SwapHistoryEntry({
        id: `native:${txId}`,
        walletId,
        route: 'native',
        providerId: nativeProviderId,
        fromKey: from.key,
        toKey: to.key,
        orderId: txId,
        status: 'success',
        createdAt: now,
        updatedAt: now,
        amountFrom: sendAmount,
        amountTo: receiveAmount,
        depositAddress: '',
        depositExtraId: '',
      }),
    );
  }

  /** The wallet's own payment. An empty id isn't known yet. */
  async noteDeposit(
    orderId: string,
    depositTxId: string,
    amountFrom: bigint,
    { hasLeft = true } = {},
  ): Promise<void> {
    await this.#change(orderId, () => ({ depositTxId, amountFrom, isDepositInDoubt: !hasLeft }));
  }

  /** What the order's service says now. What it leaves empty stays. */
  async follow(order: ProviderOrder, toKey: string | null): Promise<void> {
    await this.#change(order.id, (entry) =>
      entry.isOpen
        ? {
            status: order.status,
            updatedAt: this.#parts.clock.now(),
            amountTo: order.amountTo ?? entry.amountTo,
            toKey: toKey ?? entry.toKey,
            depositAddress: order.depositAddress || entry.depositAddress,
            depositExtraId: order.depositExtraId || entry.depositExtraId,
          }
        : null,
    );
  }

  async end(orderId: string, status: SwapOrderStatus): Promise<void> {
    await this.#change(orderId, (entry) =>
      entry.isOpen ? { status, updatedAt: this.#parts.clock.now() } : null,
    );
  }

  /** The wallet's payment, also one that nobody has answered. Empty: not known. */
  depositOf(orderId: string): string {
    return this.#entryOf(orderId)?.depositTxId ?? '';
  }

  /** Whether the wallet's payment was for another order. */
  isOfOther(orderId: string, depositTxId: string): boolean {
    const entry = this.#parts.history.forDeposit(depositTxId);
    return entry !== null && entry.id !== entryId(orderId);
  }

  /** Never fails: by now the money is on its way, whatever the device can store. */
  async #change(
    orderId: string,
    changesOf: (entry: SwapHistoryEntry) => Partial<SwapHistoryEntry> | null,
  ): Promise<void> {
    const entry = this.#entryOf(orderId);
    const changes = entry && changesOf(entry);
    if (!changes) {
      return;
    }
    await this.#parts.history
      .upsert(entry.copyWith(changes))
      .catch((error) => AppLogger.w(`UnifiedSwap: order ${orderId} could not be written down: ${error}`));
  }

  #entryOf(orderId: string): SwapHistoryEntry | null {
    const entry = this.#parts.history.byId(entryId(orderId));
    return entry?.walletId === this.#parts.walletId ? entry : null;
  }
}

/** Only swaps across chains have orders. */
function entryId(orderId: string): string {
  return `cross:${orderId}`;
}
