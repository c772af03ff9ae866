import type { Failure } from '#/core/error/failures';
import type { StakingSnapshot } from '#/core/wallet/staking_snapshot';
import { Value } from '#/toolkit/value';
import type { StakeActionPlan } from '../../domain/stake_action_plan';

export type StakingNotice = 'unstakeSent' | 'withdrawalSent';

export class StakingState extends Value<{
  /** What was last read; null until the first read. */
  readonly snapshot: StakingSnapshot | null;
  /** The network is being asked. */
  readonly refreshing: boolean;
  /** It gave no answer when it was last asked. */
  readonly refreshFailed: boolean;
  /** Dollars for one SOL; null while unknown. */
  readonly usdPrice: number | null;
  /** The address of the position whose action is being built. */
  readonly preparing: string | null;
  /** Waits for the user's answer. */
  readonly plan: StakeActionPlan | null;
  /** The plan is being sent. */
  readonly submitting: boolean;
  /** These two are announced once. */
  readonly failure: Failure | null;
  readonly notice: StakingNotice | null;
}> {
  static readonly initial = new StakingState({
    snapshot: null,
    refreshing: false,
    refreshFailed: false,
    usdPrice: null,
    preparing: null,
    plan: null,
    submitting: false,
    failure: null,
    notice: null,
  });

  /** The address of the position whose action is being built or sent. */
  get busyPosition(): string | null {
    const { plan, preparing, submitting } = this;
    return submitting && plan ? plan.position.address : preparing;
  }

  /** Before the first answer of the network only the wallet's own new stakes are known. */
  get areStakesKnown(): boolean {
    const { snapshot } = this;
    return snapshot !== null && (snapshot.readAt !== null || snapshot.positions.length > 0);
  }
}
