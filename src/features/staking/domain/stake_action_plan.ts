import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { StakePosition } from '#/core/wallet/staking_snapshot';
import { Value } from '#/toolkit/value';

/** An unstake or a withdrawal that waits for the user's answer. */
export class StakeActionPlan extends Value<{
  readonly position: StakePosition;
  readonly pending: PendingTransaction;
}> {
  /** Else it unstakes. */
  get withdraws(): boolean {
    return canWithdraw(this.position);
  }
}

export function canWithdraw({ status, settling }: StakePosition): boolean {
  return status === 'withdrawable' && !settling;
}
