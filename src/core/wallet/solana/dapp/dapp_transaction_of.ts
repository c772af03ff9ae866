import { TransactionException } from '../../../error/transaction_errors';
import { SolanaWireFormatException } from '../wire/solana_wire_reader';
import { parseSolanaWireTransaction, type SolanaWireTransaction } from '../wire/solana_wire_transaction';

/** A web page's bytes as a transaction. */
export function dappTransactionOf(bytes: ArrayLike<number>): SolanaWireTransaction {
  try {
    return parseSolanaWireTransaction(bytes);
  } catch (error) {
    throw error instanceof SolanaWireFormatException
      ? new TransactionException(`Not a Solana transaction: ${error.message}`)
      : error;
  }
}
