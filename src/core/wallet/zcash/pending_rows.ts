import type { WalletTransfer } from '../wallet_transfer';
import { sumOf } from './spend_breakdown';

/** A payment from somebody else that waits to be mined. */
interface PendingReceipt {
  readonly transfer: WalletTransfer;
  /** How far the chain was when the mempool last had it. */
  readonly feedTip: number;
}

interface PendingSpend {
  readonly transfer: WalletTransfer;
  /** It can't be mined any more once the chain is there. */
  readonly expiryHeight: number;
}

/** A receipt that the mempool hasn't had for so many blocks was mined or is gone. */
const receiptBlocks = 2;

/** What is on its way until the engine's own history has it. What others sent is in memory only. */
export class PendingRows {
  readonly #payments: () => readonly WalletTransfer[];
  readonly #receipts = new Map<string, PendingReceipt>();
  /** Made by another device with the same phrase. */
  readonly #spends = new Map<string, PendingSpend>();

  /** `payments` gives the rows of what this device has sent. */
  constructor(payments: () => readonly WalletTransfer[]) {
    this.#payments = payments;
  }

  has(txId: string): boolean {
    const isOwn = this.#payments().some((payment) => payment.txId === txId);
    return isOwn || this.#receipts.has(txId) || this.#spends.has(txId);
  }

  /** Once more for the same transaction, it keeps the time at which it was first seen. */
  addReceipt(transfer: WalletTransfer, feedTip: number): void {
    const { timestamp } = this.#receipts.get(transfer.txId)?.transfer ?? transfer;
    this.#receipts.set(transfer.txId, { transfer: transfer.copyWith({ timestamp }), feedTip });
  }

  addSpend(transfer: WalletTransfer, expiryHeight: number): void {
    this.#spends.set(transfer.txId, { transfer, expiryHeight });
  }

  prune(history: readonly WalletTransfer[], { feedTip, tip }: { feedTip: number; tip: number }): void {
    const known = idsOf(history);
    for (const [txId, receipt] of this.#receipts) {
      if (known.has(txId) || receipt.feedTip + receiptBlocks <= feedTip) {
        this.#receipts.delete(txId);
      }
    }
    for (const [txId, { expiryHeight }] of this.#spends) {
      if (known.has(txId) || expiryHeight <= tip) {
        this.#spends.delete(txId);
      }
    }
  }

  /** Those that the history lacks, newest first. */
  missingIn(history: readonly WalletTransfer[]): WalletTransfer[] {
    const payments = this.#payments();
    const [known, own] = [idsOf(history), idsOf(payments)];
    // One that was refused is seen there before it counts as this device's.
    const others = [...this.#receipts.values(), ...this.#spends.values()]
      .map(({ transfer }) => transfer)
      .filter(({ txId }) => !own.has(txId));
    return [...payments, ...others]
      .filter(({ txId }) => !known.has(txId))
      .toSorted((one, other) => other.timestamp.getTime() - one.timestamp.getTime());
  }
}

/** What the balance lacks while the engine doesn't know of these transfers. The row of one that never left takes nothing. */
export const pendingAmount = (transfers: readonly WalletTransfer[]): bigint =>
  sumOf(
    transfers
      .filter(({ isUnsent }) => !isUnsent)
      .map(({ amount, feeAtomic, incoming }) => (incoming ? amount : -amount - (feeAtomic ?? 0n))),
  );

const idsOf = (transfers: readonly WalletTransfer[]) => new Set(transfers.map(({ txId }) => txId));
