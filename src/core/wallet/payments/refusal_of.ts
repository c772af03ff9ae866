import {
  PendingTransactionException,
  type TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';

/** What a refused payment fails with. Mostly it was one of the user's other devices that has spent its coins before. */
export function refusalOf(message: string): TransactionException {
  return /spen[dt]|conflict|nullifier/i.test(message)
    ? new PendingTransactionException(message)
    : new TransferRejectedException(message);
}
