import { TransactionException } from '../../error/transaction_errors';

/** The node is one of another chain. Payments and reads end with it as well. */
export class WrongNetworkException extends TransactionException {}
