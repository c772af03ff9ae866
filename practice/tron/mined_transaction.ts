import type { TronTransactionJson } from './decode_tron_transaction';

export interface WaitingTransaction {
  readonly txId: string;
  readonly raw: TronTransactionJson;
  readonly size: number;
}

export interface MinedTransaction extends WaitingTransaction {
  readonly blockNumber: number;
  readonly timestampMs: number;
  readonly fee: number;
  /** "SUCCESS", or how it has failed. */
  readonly outcome: string;
  /** Of the program that runs its contracts. Null for what isn't a call. */
  readonly evmHash: string | null;
}
