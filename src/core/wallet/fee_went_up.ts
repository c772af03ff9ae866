import { TransactionException } from '../error/transaction_errors';

/** For what was built some time ago, and now costs more than the user has seen. */
export function feeWentUp(): TransactionException {
  return new TransactionException(
    'The network fee went up while this send waited for confirmation — go back and review it again',
  );
}
