import { failureOf } from '#/core/error/failure_of';
import type { Failure } from '#/core/error/failures';
import { TransactionFailure } from '#/core/error/transaction_errors';

/** What the user is told of an error in a shield or migration step. */
export function poolFailure(error: unknown): Failure {
  return failureOf(error, TransactionFailure, 'Could not complete');
}
