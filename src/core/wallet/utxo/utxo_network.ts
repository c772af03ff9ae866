import type { CoinType } from '../../coins/coin_type';
import type { ChainMark } from '../../nodes/probes/chain_mark';
import type { ParsedTransaction } from './parsed_transaction';
import type { SendErrors } from './send_errors';
import type { UtxoCoin } from './utxo_coin';

/** What the network of one of these chains does otherwise than that of the other. */
export interface UtxoNetwork {
  readonly coin: CoinType;
  readonly mark: ChainMark;
  /** What a server is told beyond the address when it is asked for a balance. */
  readonly balanceOptions: readonly string[];
  /** Takes and gives hexadecimal text. What is left is what a transaction's id is the hash of. */
  readonly withoutWitness: (raw: string) => string;
  /** Throws when it can't be read. */
  readonly parseTransaction: (raw: string) => ParsedTransaction;
  /** What locks a payment to an address, blanks around it left out. Throws a `TransactionException` for any other text. */
  readonly scriptOf: (address: string) => Uint8Array;
  readonly isSpendable: (coin: UtxoCoin) => boolean;
  /** The least that an output may hold; smaller ones are dust. */
  readonly dustOf: (script: Uint8Array) => bigint;
  /** Says what the least amount is. */
  readonly dustMessage: (minimum: bigint) => string;
  readonly sendErrors: SendErrors;
}
