import { AppLogger } from '#/core/utils/logger';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';

/** One with more has come long ago, and was only found now. */
const mostConfirmations = 6;

/** Tells which payment has just arrived. */
export class IncomingPayments {
  readonly #seenTxIds = new Set<string>();
  #isArmed = false;

  /**
   * At most one of the transfers that weren't there before. None as long as `isComplete` is false, which says that they
   * were read from a wallet that has synced: till then, they may have come while the app was closed.
   */
  next(transfers: readonly WalletTransfer[], { isComplete }: { isComplete: boolean }): WalletTransfer | null {
    const arrived = transfers.find(
      ({ incoming, purpose, txId, confirmations }) =>
        incoming &&
        purpose !== 'stakeWithdrawal' &&
        confirmations <= mostConfirmations &&
        !this.#seenTxIds.has(txId),
    );
    for (const { txId } of transfers) {
      this.#seenTxIds.add(txId);
    }
    const news = this.#isArmed ? (arrived ?? null) : null;
    this.#isArmed ||= isComplete;
    const incomingCount = transfers.filter(({ incoming }) => incoming).length;
    AppLogger.d(
      `Home transfers: ${transfers.length} (incoming=${incomingCount}, baselined=${this.#isArmed}, syncedOnce=${isComplete}, seen=${this.#seenTxIds.size}) → newIncoming=${news?.txId ?? 'none'}`,
    );
    return news;
  }
}
