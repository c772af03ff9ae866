/*
 * Turns whatever a step of a payment threw into the Failure that the step reports. An entry of
 * sendSteps names the exceptions that are told by a failure of their own, and the general kind for
 * the rest. The first match wins: the exception's own failure, then isOutOfReach, then the general
 * kind. So one exception can end as different failures, depending on the step.
 */
import { AmountBelowDustException } from '../error/amount_below_dust';
import { AppException, NetworkException } from '../error/exceptions';
import { type Failure, WalletFailure } from '../error/failures';
import { isOutOfReach } from '../error/is_out_of_reach';
import { NativeFeeShortfallException } from '../error/native_fee_shortfall';
import { PreHf4OutputsException } from '../error/pre_hf4_outputs';
import { RentMinimumException } from '../error/rent_minimum';
import { SendBlockedException, SendBlockedFailure } from '../error/send_blocked';
import { TooManyCoinsException } from '../error/too_many_coins';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  PendingTransactionException,
  RepeatedPaymentException,
  ReplacedPaymentException,
  TransactionFailure,
  TransferRejectedException,
} from '../error/transaction_errors';
import { FundsInUseFailure } from './send_failures';

interface SendStep {
  /** Begins the message of an error that nobody meant to throw. */
  readonly operation: string;
  /**
   * Gets the bare message of an AppException, but operation and the error's text for anything
   * else.
   */
  readonly General: new (message: string) => Failure;
  /** What this step tells by a sentence of its own. Any other exception is of the general kind. */
  readonly told: readonly (abstract new (
    ...args: never[]
  ) => AppException)[];
}

const always = [
  NetworkException,
  InsufficientFundsException,
  SendBlockedException,
  NativeFeeShortfallException,
  RentMinimumException,
];
/**
 * Shared by build and submit, as submit does both in one go. Commit lacks these five, so a
 * TooManyCoinsException is a plain TransactionFailure there.
 */
const whenBuilding = [
  ...always,
  PendingTransactionException,
  TransferRejectedException,
  PreHf4OutputsException,
  AmountBelowDustException,
  TooManyCoinsException,
];

/**
 * With satisfies the entries are checked but keep their names, so that keyof typeof sendSteps is
 * these five and not any string.
 */
export const sendSteps = {
  validate: {
    operation: 'Address validation failed',
    General: WalletFailure,
    told: [NetworkException],
  },
  estimate: {
    operation: 'Fee estimation failed',
    General: WalletFailure,
    told: [],
  },
  build: {
    operation: 'Could not build transfer',
    General: TransactionFailure,
    told: whenBuilding,
  },
  submit: {
    operation: 'Transfer failed',
    General: TransactionFailure,
    told: [...whenBuilding, BroadcastUncertainException, OutdatedTransactionException],
  },
  commit: {
    operation: 'Broadcast failed',
    General: TransactionFailure,
    told: [
      ...always,
      BroadcastUncertainException,
      RepeatedPaymentException,
      ReplacedPaymentException,
      OutdatedTransactionException,
    ],
  },
} satisfies Record<string, SendStep>;

export function sendFailureOf(error: unknown, step: SendStep): Failure {
  const { General, operation, told } = step;
  // A subclass of a listed kind matches, too, and needs no entry.
  const twin =
    error instanceof AppException && told.some((kind) => error instanceof kind) && error.toFailure();
  if (twin) {
    return twin;
  }
  // Has to come before the AppException branch, which would give such an error the general kind.
  if (isOutOfReach(error)) {
    return new SendBlockedFailure(`${error}`, 'outOfReach');
  }
  if (error instanceof AppException) {
    // Building tells it by its twin, so this is a refusal of what was built before.
    const isInUse = error instanceof PendingTransactionException;
    return isInUse ? new FundsInUseFailure(error.message) : new General(error.message);
  }
  // While submitting, new Error('x') gives "Transfer failed: Error: x".
  return new General(`${operation}: ${error}`);
}
