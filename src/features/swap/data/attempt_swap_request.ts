/*
 * Runs a swap request and settles any rejection as a Result, leaving `failureOf` to turn the error
 * into a failure.
 */
import { failureOf } from '#/core/error/failure_of';
import { UnexpectedFailure } from '#/core/error/failures';
import { attempt, type Result } from '#/core/error/result';

/** Whatever is thrown becomes a failure. */
export function attemptSwapRequest<T>(run: () => Promise<T>): Promise<Result<T>> {
  return attempt(run, (error) => failureOf(error, UnexpectedFailure, 'Swap request failed'));
}
