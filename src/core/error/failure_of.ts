import { AppException } from './exceptions';
import type { Failure } from './failures';

type FailureKind = new (message: string) => Failure;

/**
 * What a repository answers for an error that it caught: the exception's twin, else a failure of the general kind.
 *
 *     attempt(
 *       () => engine.submitTransfer(order),
 *       (error) => failureOf(error, TransactionFailure, 'Transfer failed'),
 *     );
 *
 * For an error that no layer below meant to throw, the message names the operation; `Unexpected` gives such errors a
 * kind of their own.
 */
export function failureOf(
  error: unknown,
  General: FailureKind,
  operation: string,
  Unexpected = General,
): Failure {
  if (error instanceof AppException) {
    return error.toFailure() ?? new General(error.message);
  }
  return new Unexpected(`${operation}: ${error}`);
}
