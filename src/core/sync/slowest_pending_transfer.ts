import type { WalletTransfer } from '../wallet/wallet_transfer';

export type PendingTransfer = Pick<WalletTransfer, 'confirmations' | 'txId'>;

/** The transfer that is the last to become spendable; null when all are. */
export function slowestPendingTransfer(
  transfers: readonly WalletTransfer[],
  spendableAt: number,
): PendingTransfer | null {
  const [slowest] = transfers
    .filter(({ confirmations }) => confirmations < spendableAt)
    .sort((a, b) => a.confirmations - b.confirmations || (a.txId < b.txId ? -1 : 1));
  return slowest ? { confirmations: slowest.confirmations, txId: slowest.txId } : null;
}
