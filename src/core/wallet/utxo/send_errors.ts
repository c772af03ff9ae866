import type { AppException } from '../../error/exceptions';
import type { BroadcastUncertainException, TransactionException } from '../../error/transaction_errors';

/** How a chain tells that a payment failed. */
export interface SendErrors {
  /** The network doesn't take it. */
  readonly refused: (reason: string) => TransactionException;
  /** It never left. */
  readonly notSent: (error: unknown) => AppException;
  /** It may have left. */
  readonly uncertain: (txid: string, error: unknown) => BroadcastUncertainException;
}
