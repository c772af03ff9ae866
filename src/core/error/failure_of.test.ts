/*
 * Checks which failure `failureOf` answers: the exception's twin, the general kind for an
 * exception without one, or the separate kind for errors that are no `AppException`. Only that
 * last case puts the operation before the message.
 */
import { expect, test } from 'vitest';
import { CacheException, WalletClosedException } from './exceptions';
import { failureOf } from './failure_of';
import { UnexpectedFailure } from './failures';
import {
  BroadcastUncertainException,
  BroadcastUncertainFailure,
  TransactionFailure,
} from './transaction_errors';

/**
 * Has no `toFailure` of its own, so its row shows that the inherited twin is used.
 */
class DepositUncertainException extends BroadcastUncertainException {}

test.each([
  // Reading "uncertain" as "failed" would invite a second payment.
  [new DepositUncertainException('no answer'), BroadcastUncertainFailure, 'no answer'],
  [new CacheException('disk full'), TransactionFailure, 'disk full'],
  [new WalletClosedException('closed'), TransactionFailure, 'closed'],
  [new TypeError('x is null'), UnexpectedFailure, 'Transfer failed: TypeError: x is null'],
])('%s', (error, kind, message) => {
  const failure = failureOf(error, TransactionFailure, 'Transfer failed', UnexpectedFailure);
  expect(failure).toBeInstanceOf(kind);
  expect(failure.message).toBe(message);
});
