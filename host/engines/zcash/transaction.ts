import type { ZcashPool } from '#/platform/engines/zcash_calls';
import type { LedgerCoin, LedgerRequest, LedgerTransaction } from '../practice_ledger/ledger_transaction';

export interface Output {
  /** The address that spends it, which belongs to its pool alone. */
  readonly owner: string;
  readonly pool: ZcashPool;
  /** In zatoshi. */
  readonly amount: bigint;
  /** As the payer knows it. */
  readonly address: string;
  readonly memo: string;
}

export type Coin = LedgerCoin<Output>;

export interface TransactionDetails {
  readonly fee: bigint;
  /** The last block that can hold it. Null: any can. */
  readonly expiryHeight: number | null;
  /** A step of the way from Orchard to Ironwood. */
  readonly isPoolMigration: boolean;
}

export type TransactionRequest = LedgerRequest<Output> & Partial<TransactionDetails>;
export type Transaction = LedgerTransaction<Output> & TransactionDetails;
