import type { PoolName } from './pool_name';
import type { SendPrerequisite } from './send_prerequisite';
import type { SendTerms } from './send_terms';

/**
 * A transfer that is built and signed and waits for the user. Whoever asked for one ends it with `commit` or with
 * `discard`. Chains extend `BuiltTransaction`, which keeps people from paying twice, by what their review shows.
 */
export interface PendingTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  /** Zcash: the pools that it spends from. Others have none. */
  readonly sourcePools: readonly PoolName[];
  /** TRON: the most that the fee can become, in atomic units. */
  readonly feeCeiling: bigint | null;
  readonly sendTerms: SendTerms;
  /** What has to be on the device before `commit`; null as soon as it is there. */
  readonly prerequisite: SendPrerequisite | null;
  /** Gets it. Throws when that fails, and can be tried again. */
  fulfilPrerequisite(): Promise<void>;
  /** Sends it and gives the transaction's id, or those of its parts with ";" between them. */
  commit(): Promise<string>;
  /**
   * Frees what the chain keeps back for it, such as locked notes. Never rejects, and does nothing once a commit may have
   * sent the transaction.
   */
  discard(): Promise<void>;
}
