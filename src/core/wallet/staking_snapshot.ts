import { Value } from '#/toolkit/value';

export interface StakeValidator {
  /** The address that a stake is delegated to. */
  readonly vote: string;
  readonly name: string;
  /** Percent. */
  readonly commission: number | null;
}

/** Starting stakes earn nothing yet; a withdrawable one can go back to the wallet. */
export type StakeStatus = 'starting' | 'active' | 'unstaking' | 'withdrawable';

/** A stake account. */
export interface StakePosition {
  readonly address: string;
  readonly lamports: bigint;
  readonly status: StakeStatus;
  readonly validatorName: string | null;
  /** Whether its validator votes; null when unknown. */
  readonly voting: boolean | null;
  readonly lastReward: bigint | null;
  /** When a starting or unstaking position is through. */
  readonly endsAt: Date | null;
  readonly canUnstake: boolean;
  /** The wallet changed it a moment ago, and the network doesn't show that yet. */
  readonly settling: boolean;
}

/** A wallet's stakes as they were last read. */
export class StakingSnapshot extends Value<{
  /** In the order in which they are shown. */
  positions: readonly StakePosition[];
  /** The least that the network lets anyone stake. */
  minimum: bigint | null;
  readAt: Date | null;
  epochEndsAt: Date | null;
}> {
  get staked(): bigint {
    return this.positions.reduce((sum, { lamports }) => sum + lamports, 0n);
  }
}
