import type { LedgerCoin, LedgerRequest, LedgerTransaction } from '../practice_ledger/ledger_transaction';

export interface Amount {
  readonly assetId: string;
  readonly amount: bigint;
}

export interface Output extends Amount {
  /** Address. */
  readonly owner: string;
}

export type Coin = LedgerCoin<Output>;

export interface TransactionDetails {
  /** In ZANO. What goes in beyond the fee and what comes out is burned. */
  readonly fee: bigint;
  /** Who pays the fee; null for coins that the practice command made out of nothing. */
  readonly payer: string | null;
  readonly comment: string;
  readonly paymentId: string;
  /** Whether the receivers learn who paid. */
  readonly showsPayer: boolean;
  /** Whether the payer's own history names the receivers. */
  readonly showsReceivers: boolean;
  /** The alias that is registered for the payer. */
  readonly alias: string | null;
}

export type TransactionRequest = LedgerRequest<Output> & Partial<TransactionDetails>;
export type Transaction = LedgerTransaction<Output> & TransactionDetails;
