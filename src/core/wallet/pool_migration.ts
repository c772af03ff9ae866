import { Value } from '#/toolkit/value';

/** How far a Zcash wallet is with moving notes from the older shielded pool to the newer one. */
export class PoolMigrationStatus extends Value<{
  notesLeft: number;
  /** The share that has moved, from 0 to 1. */
  progress: number;
  amountLeft: bigint;
}> {
  /** Also while the newer pool is not active. */
  static readonly none = new PoolMigrationStatus({ notesLeft: 0, progress: 1, amountLeft: 0n });
}

export type PoolMigrationStepKind = 'split' | 'migrate' | 'complete' | 'nothingToDo';

export interface PoolMigrationStepResult {
  readonly kind: PoolMigrationStepKind;
  /** The network fee of a split or migrate step. */
  readonly amount: bigint | null;
}
