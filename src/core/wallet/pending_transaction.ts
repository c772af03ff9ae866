/**
 * A transfer that is built and signed and waits for the user. Whoever asked for one ends it with `commit` or with
 * `discard`. Chains extend `BuiltTransaction`, which keeps people from paying twice, by what their review shows.
 */
export interface PendingTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  /** Sends it and gives the transaction's id. */
  commit(): Promise<string>;
  /**
   * Frees what the chain keeps back for it, such as locked notes. Never rejects, and does nothing once a commit may have
   * sent the transaction.
   */
  discard(): Promise<void>;
}
