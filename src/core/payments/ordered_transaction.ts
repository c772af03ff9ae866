import { SignedTransaction } from '../wallet/built_transaction';
import type { PendingTransaction } from '../wallet/pending_transaction';

/**
 * For what a wallet builds, signs and sends in one step, such as Zano's transfers and the calls of contracts: until it is
 * sent, there is nothing but the order.
 */
export function orderedTransaction(order: () => Promise<string>): PendingTransaction {
  return new SignedTransaction('', 0n, 0n, order);
}
