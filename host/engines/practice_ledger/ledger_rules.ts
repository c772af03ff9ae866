import type { LedgerTransaction } from './ledger_transaction';

export interface FirstBlock {
  readonly height: number;
  /** Milliseconds since 1970. */
  readonly time: number;
}

/** What makes a practice ledger the one of its chain. `Details` are those that a transaction has there beside its coins. */
export interface LedgerRules<Output, Details> {
  /** Milliseconds from block to block. */
  readonly blockTime: number;
  /** Of a ledger that begins now. */
  readonly firstBlock: () => FirstBlock;
  /** Those that a request leaves out. */
  readonly usualDetails: Details;
  /** Why the chain doesn't take a transaction, though its coins are unspent. Null when it does. */
  readonly refusalOf: (
    transaction: LedgerTransaction<Output> & Details,
    earlier: Iterable<LedgerTransaction<Output> & Details>,
  ) => string | null;
}
