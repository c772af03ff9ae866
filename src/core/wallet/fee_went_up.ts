import { OutdatedTransactionException } from '../error/transaction_errors';

/** For what was built some time ago, and now costs more than the user has seen. */
export function feeWentUp(): OutdatedTransactionException {
  return new OutdatedTransactionException(
    'The network fee went up while this send waited for confirmation — go back and review it again',
  );
}
