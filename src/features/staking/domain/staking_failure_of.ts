/*
 * Turns anything thrown by a staking operation into a failure that can be shown. The checks go
 * from the special to the general, and whatever matches none of them still ends as a failure, so
 * callers need no fallback.
 */
import type { Asset } from '#/core/assets/asset';
import { AppException, NetworkException } from '#/core/error/exceptions';
import { type Failure, UnexpectedFailure } from '#/core/error/failures';
import { RentMinimumException } from '#/core/error/rent_minimum';
import { SendBlockedException } from '#/core/error/send_blocked';
import { StakeRefusedException } from '#/core/error/stake_refused';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  PendingTransactionException,
  TransactionFailure,
} from '#/core/error/transaction_errors';

/** What is told by a sentence of its own. Any other exception is of the general kind. */
const told = [
  RentMinimumException,
  InsufficientFundsException,
  PendingTransactionException,
  BroadcastUncertainException,
  OutdatedTransactionException,
  NetworkException,
  SendBlockedException,
];

/** For an error of a `StakingOps` operation. */
export function stakingFailureOf(error: unknown, asset: Asset): Failure {
  // Handled apart from the list because its failure needs the asset.
  if (error instanceof StakeRefusedException) {
    return error.toFailure(asset);
  }
  // Not necessarily an `Error`, hence the template string instead of `message`.
  if (!(error instanceof AppException)) {
    return new UnexpectedFailure(`${error}`);
  }
  // A `ServerException`, for one, isn't in the list, so it gives null here and becomes a
  // `TransactionFailure`.
  const twin = told.some((kind) => error instanceof kind) ? error.toFailure() : null;
  return twin ?? new TransactionFailure(error.message);
}
