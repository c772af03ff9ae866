import type { Failure } from '#/core/error/failures';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import type { UnifiedSwapState } from '../unified_swap_state';
import { quoteErrorOf } from './quote_error_of';

/** After a failure. What may have been swapped doesn't stand there for another tap. */
export function backToForm(failure: Failure): Partial<UnifiedSwapState> {
  const isInDoubt = failure instanceof BroadcastUncertainFailure;
  return {
    status: 'form',
    failure,
    quoteError: quoteErrorOf(failure),
    ...(isInDoubt && { amountText: '', quotes: [], quotedAmount: null, nativeQuote: null }),
  };
}
