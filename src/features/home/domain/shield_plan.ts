import { Value } from '#/toolkit/value';

/** A shield that waits for the user's answer. Both are in atomic units; `amount` is what arrives in the shielded pool. */
export class ShieldPlan extends Value<{ amount: bigint; fee: bigint }> {}
