import type { Failure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import {
  ArrivedPaymentFailure,
  BroadcastUncertainFailure,
  InsufficientFundsFailure,
  OutdatedTransactionFailure,
  RepeatedPaymentFailure,
} from '#/core/error/transaction_errors';
import { firstTxId } from '#/features/swap/presentation/flow/first_tx_id';
import { mayHaveLeft } from '#/features/swap/presentation/flow/may_have_left';
import { RampDepositNotCoveredFailure } from '../../../domain/ramp_failures';
import { RampOrderRecord } from '../../../domain/ramp_order_record';

const { unknownTxId } = RampOrderRecord;

/** `txId` is what the order's record keeps of it. */
export type DepositOutcome =
  /** Now or before. */
  | { readonly kind: 'sent' | 'uncertain'; readonly txId: string }
  /** `isFinal`: the same can't be sent again, or only after the user has read why. */
  | { readonly kind: 'unsent'; readonly txId: ''; readonly failure: Failure; readonly isFinal: boolean };

/**
 * What became of the coins of a sale. A wallet refuses a payment when the same one left before and nobody knows whether it
 * arrived. That one was for this sale too, unless `isOfOther` knows another: it gets the id, or null.
 */
export function depositOutcomeOf(
  result: Result<unknown>,
  isOfOther: (txId: string | null) => boolean,
): DepositOutcome {
  if (result.ok) {
    return { kind: 'sent', txId: firstTxId(`${result.value}`) || unknownTxId };
  }
  const { failure } = result;
  if (failure instanceof BroadcastUncertainFailure) {
    return { kind: 'uncertain', txId: unknownTxId };
  }
  if (failure instanceof ArrivedPaymentFailure && !isOfOther(failure.txId)) {
    return { kind: 'sent', txId: failure.txId };
  }
  if (failure instanceof RepeatedPaymentFailure && !isOfOther(null)) {
    return { kind: 'uncertain', txId: unknownTxId };
  }
  if (failure instanceof InsufficientFundsFailure) {
    return { kind: 'unsent', txId: '', failure: new RampDepositNotCoveredFailure(), isFinal: true };
  }
  const isFinal = mayHaveLeft(failure) || failure instanceof OutdatedTransactionFailure;
  return { kind: 'unsent', txId: '', failure, isFinal };
}
