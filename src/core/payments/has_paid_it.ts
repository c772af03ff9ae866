import type { Failure } from '../error/failures';
import { ArrivedPaymentFailure } from '../error/transaction_errors';

/** The very order that was to be paid has its payment already, perhaps by hand. */
export function hasPaidIt(failure: Failure): failure is ArrivedPaymentFailure {
  return failure instanceof ArrivedPaymentFailure && !failure.isForOther;
}
