import type { Failure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import { InsufficientFundsFailure, OutdatedTransactionFailure } from '#/core/error/transaction_errors';
import { mayHaveLeft } from '#/core/payments/may_have_left';
import { RampDepositNotCoveredFailure } from '../../../domain/ramp_failures';
import type { RampOrderRecord } from '../../../domain/ramp_order_record';

export type DepositOutcome =
  /** Now or before. */
  | { readonly kind: 'sent' | 'uncertain' }
  /** `isFinal`: the same can't be sent again, or only after the user has read why. */
  | { readonly kind: 'unsent'; readonly failure: Failure; readonly isFinal: boolean };

/** What became of the coins of a sale: `record` has what the wallet says of them now. */
export function depositOutcomeOf(result: Result<unknown>, record: RampOrderRecord | null): DepositOutcome {
  if (result.ok || record?.hasDeposit) {
    return { kind: record?.depositUncertain ? 'uncertain' : 'sent' };
  }
  const { failure } = result;
  if (failure instanceof InsufficientFundsFailure) {
    return { kind: 'unsent', failure: new RampDepositNotCoveredFailure(), isFinal: true };
  }
  const isFinal = mayHaveLeft(failure) || failure instanceof OutdatedTransactionFailure;
  return { kind: 'unsent', failure, isFinal };
}
