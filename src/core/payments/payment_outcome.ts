import type { BroadcastUncertainException } from '../error/transaction_errors';

export type PaymentOutcome =
  | { readonly kind: 'sent'; readonly txId: string }
  /** Nothing has left, and the same can be sent again: but for an `OutdatedTransactionException`, which ends it. */
  | { readonly kind: 'refused'; readonly error: unknown }
  /** It may have left. Its sender reads that before anything is offered for another tap. */
  | { readonly kind: 'unclear'; readonly error: BroadcastUncertainException }
  /** The session has ended, and nobody is there to be told. The wallet's next opening does it. */
  | { readonly kind: 'cutShort' };
