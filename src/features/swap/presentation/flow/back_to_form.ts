import type { Failure } from '#/core/error/failures';
import { mayHaveLeft } from '#/core/payments/may_have_left';
import type { UnifiedSwapState } from '../unified_swap_state';
import { quoteErrorOf } from './quote_error_of';

/** After a failure. What may have been swapped doesn't stand there for another tap. */
export function backToForm(failure: Failure): Partial<UnifiedSwapState> {
  return {
    status: 'form',
    failure,
    quoteError: quoteErrorOf(failure),
    ...(mayHaveLeft(failure) && { amountText: '', quotes: [], quotedAmount: null, nativeQuote: null }),
  };
}
