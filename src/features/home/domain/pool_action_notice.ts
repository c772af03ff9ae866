import type { Failure } from '#/core/error/failures';
import type { PoolMigrationStepResult } from '#/core/wallet/pool_migration';
import { Value } from '#/toolkit/value';

/** A shield or migration step didn't work. */
export class PoolActionFailedNotice extends Value<{ failure: Failure }> {}

export class MigrationStepNotice extends Value<{ result: PoolMigrationStepResult }> {}

/** The shield is on its way; `amount` is what it moves, in atomic units. */
export class ShieldSubmittedNotice extends Value<{ amount: bigint }> {}

/** How the last action on the pools of a Zcash wallet ended. It is shown once. */
export type PoolActionNotice = PoolActionFailedNotice | MigrationStepNotice | ShieldSubmittedNotice;
