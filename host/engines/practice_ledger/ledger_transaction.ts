/** What an engine asks the ledger to write, with details of its own chain. */
export interface LedgerRequest<Output> {
  /** Only of a transaction that may be submitted again: it counts once. The ledger names the others. */
  readonly id?: string;
  /** Ids of coins. */
  readonly inputs: readonly string[];
  readonly outputs: readonly Output[];
}

/** An output that its owner spends whole or not at all. */
export type LedgerCoin<Output> = Output & { readonly id: string };

export interface LedgerTransaction<Output> {
  readonly id: string;
  readonly time: Date;
  /** Of the block that has it, or that will have it next. */
  readonly height: number;
  readonly inputs: readonly LedgerCoin<Output>[];
  readonly outputs: readonly LedgerCoin<Output>[];
  readonly size: number;
}
