import {
  SwapHistoryEntry,
  type SwapHistoryKind,
  type SwapOrderIdentity,
  swapIdOf,
} from '#/core/swaps/swap_history_entry';
import type { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { isSameWish, type PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import type { SwapQuote } from '../../domain/native/swap_quote';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { nativeProviderId } from '../../domain/swap_provider';
import type { SwapSides } from '../../domain/swap_sides';

/** After that, wallets forget what they have paid for. */
const rememberedMs = 7 * 86_400_000;
/** After that, people have looked for themselves. */
const doubtMs = 86_400_000;

export interface SwapRecordsParts {
  /** Of the profile in which the screen was opened, whichever is loaded by now. */
  readonly history: SwapHistoryStore;
  readonly session: { readonly wallet: Pick<WalletBase, 'whatBecameOf'>; readonly walletId: string };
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
    const { history, session } = this.#parts;
    return history.activeFor(session.walletId);
  }

  /** Throws when the device takes nothing: then the order must not be paid. */
  async begin({ from, to }: SwapSides, order: ProviderOrder, refundAddress = ''): Promise<void> {
    const { history, kind = 'swap', session } = this.#parts;
    const now = this.#parts.clock.now();
    const entry = new SwapHistoryEntry({
      id: swapIdOf(order),
      kind,
      walletId: session.walletId,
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
      refundAddress,
      isMadeHere: true,
    });
    try {
      await history.upsert(entry);
    } catch (error) {
      await this.end(order, 'cancelled'); // The app would remember it until its end, and return to it.
      throw error;
    }
  }

  /**
   * Whether the same may be done already. The server of swaps within Zano sends them, so nothing else keeps a second one from
   * whoever had no answer, also after a lock or a new start.
   */
  isUnanswered(bill: string): boolean {
    return this.#unanswered.some((one) => isSameWish(billIn(one), bill));
  }

  /** Neither this nor its end ever fails: a full disk is no reason not to swap. */
  async beginNative(bill: string): Promise<void> {
    await this.#setUnanswered([...this.#unanswered, `${this.#parts.clock.now()} ${bill}`]);
  }

  /** It was answered, or its user has read that it wasn't. */
  async endNative(bill: string): Promise<void> {
    await this.#setUnanswered(this.#unanswered.filter((one) => !isSameWish(billIn(one), bill)));
  }

  /** A swap within Zano, which is done at once. */
  async writeNative({ from, to }: SwapSides, { receiveAmount, sendAmount }: SwapQuote, txId: string) {
    const { history, session } = this.#parts;
    const now = this.#parts.clock.now();
    await history.upsert(
      new SwapHistoryEntry({
        id: `native:${txId}`,
        walletId: session.walletId,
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
        isMadeHere: true,
      }),
    );
  }

  /** The wallet's own payment, by which the activity finds what it was for. */
  async noteDeposit(order: SwapOrderIdentity, depositTxId: string, amountFrom: bigint): Promise<void> {
    await this.#change(order, () => ({ depositTxId, amountFrom }));
  }

  /** By which the wallet knows the payment for an order. */
  keyOf(order: SwapOrderIdentity): string {
    return this.#entryOf(order)?.id ?? swapIdOf(order);
  }

  /** What became of the wallet's own payment for an order, whoever asks and whenever. */
  depositFor(order: SwapOrderIdentity): PaymentStanding {
    const { clock, session } = this.#parts;
    return session.wallet.whatBecameOf(this.keyOf(order)) ?? notedDeposit(this.#entryOf(order), clock.now());
  }

  /** What the order's service says now. What it leaves empty stays. */
  async follow(order: ProviderOrder, toKey: string | null): Promise<void> {
    const deposit = this.depositFor(order);
    await this.#change(order, (entry) =>
      // Another device can have called it off.
      entry.isOpen || SwapOrderStatus.bringsCoins(entry.status, order.status)
        ? {
            status: order.status,
            updatedAt: this.#parts.clock.now(),
            amountTo: order.amountTo ?? entry.amountTo,
            toKey: toKey ?? entry.toKey,
            depositAddress: order.depositAddress || entry.depositAddress,
            depositExtraId: order.depositExtraId || entry.depositExtraId,
            // It can have been cut short, and one that can't arrive any more was none.
            depositTxId: deposit.kind === 'unsent' ? '' : entry.depositTxId || deposit.txId,
          }
        : null,
    );
  }

  async end(order: SwapOrderIdentity, status: SwapOrderStatus): Promise<void> {
    await this.#change(order, (entry) =>
      entry.isOpen ? { status, updatedAt: this.#parts.clock.now() } : null,
    );
  }

  /** Never fails: by now the money is on its way, whatever the device can store. */
  async #change(
    order: SwapOrderIdentity,
    changesOf: (entry: SwapHistoryEntry) => Partial<SwapHistoryEntry> | null,
  ): Promise<void> {
    const entry = this.#entryOf(order);
    const changes = entry && changesOf(entry);
    if (!changes) {
      return;
    }
    await this.#parts.history
      .upsert(entry.copyWith(changes))
      .catch((error) => AppLogger.w(`UnifiedSwap: order ${order.id} could not be written down: ${error}`));
  }

  get #unanswered(): readonly string[] {
    const { clock, history, session } = this.#parts;
    const isRecent = (one: string) => Math.abs(clock.now() - Number.parseInt(one, 10)) < doubtMs;
    return history.unansweredOf(session.walletId).filter(isRecent);
  }

  async #setUnanswered(swaps: readonly string[]): Promise<void> {
    const { history, session } = this.#parts;
    await history
      .setUnanswered(session.walletId, swaps)
      .catch((error) => AppLogger.w(`A swap within Zano could not be noted: ${error}`));
  }

  #entryOf(order: SwapOrderIdentity): SwapHistoryEntry | null {
    const { history, session } = this.#parts;
    return history.read(session.walletId).find((entry) => entry.isOf(order)) ?? null;
  }
}

/** What became of a swap's deposit when no wallet can be asked, or none remembers it. */
export function notedDeposit(entry: SwapHistoryEntry | null, now: number): PaymentStanding {
  const { createdAt = 0, depositTxId: txId = '', isMadeHere = false } = entry ?? {};
  // What another device is to pay, or was to pay before, this one neither pays nor calls off.
  const isUnpaid = txId === '' && isMadeHere && now - createdAt < rememberedMs;
  return { kind: isUnpaid ? 'unsent' : 'sent', txId };
}

/** It stands behind the time at which it began. */
function billIn(unanswered: string): string {
  return unanswered.slice(unanswered.indexOf(' ') + 1);
}
