import { InsufficientFundsException, TransactionException } from '../../error/transaction_errors';

/** The engine tells by its words whether there is too little money. */
export function mapZcashPrepareError(complaint: string): TransactionException {
  return /insufficient|not enough|no spendable|no feasible|exceeds/i.test(complaint)
    ? new InsufficientFundsException('Not enough spendable ZEC for this amount plus the network fee')
    : new TransactionException(`Could not build the transaction: ${complaint}`);
}
