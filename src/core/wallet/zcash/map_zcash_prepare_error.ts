import { isDiskFull } from '../../error/is_disk_full';
import { SendBlockedException } from '../../error/send_blocked';
import { InsufficientFundsException, TransactionException } from '../../error/transaction_errors';

/** The engine tells by its words whether there is too little money, or room on the disk. */
export function mapZcashPrepareError(complaint: string): TransactionException {
  if (isDiskFull(complaint)) {
    return new SendBlockedException(`The plan could not be written down: ${complaint}`, 'unrecorded');
  }
  return /insufficient|not enough|no spendable|no feasible|exceeds/i.test(complaint)
    ? new InsufficientFundsException('Not enough spendable ZEC for this amount plus the network fee')
    : new TransactionException(`Could not build the transaction: ${complaint}`);
}
