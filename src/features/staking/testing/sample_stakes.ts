/*
 * Supplies made-up stakes, a snapshot around them and a list of validators. Each position starts
 * from the same active stake and overrides what differs.
 */
import type { StakePosition, StakeValidator } from '#/core/wallet/staking_snapshot';
import { StakingSnapshot } from '#/core/wallet/staking_snapshot';

const sol = 1_000_000_000n;
const hour = 3_600_000;

/** An active stake of 1.5 SOL; `changes` make others of it. */
export function samplePosition(address: string, changes: Partial<StakePosition> = {}): StakePosition {
  // Multiplied before it is divided, because bigint division drops the remainder: 3n / 2n alone is
  // 1. The changes are spread last, so a null among them replaces a default as well.
  return {
    address,
    lamports: (sol * 3n) / 2n,
    status: 'active',
    validatorName: 'Polkachu',
    voting: true,
    lastReward: null,
    endsAt: null,
    canUnstake: true,
    settling: false,
    ...changes,
  };
}

/** One stake in each state that there is, as the wallet orders them. */
export function samplePositions(now = Date.now()): readonly StakePosition[] {
  const endsAt = new Date(now + 31 * hour);
  const isOver = { canUnstake: false, voting: true };
  // Each address names its case. 'settling' is still starting though its end has come, and 'other'
  // has neither a validator's name nor a known vote.
  return [
    samplePosition('active', { lamports: 12_345n * sol + 678_912_345n, lastReward: 1_234_567n }),
    samplePosition('starting', { lamports: 3n * sol, status: 'starting', endsAt, validatorName: 'Orca' }),
    samplePosition('settling', {
      status: 'starting',
      endsAt: new Date(now),
      canUnstake: false,
      settling: true,
    }),
    samplePosition('idle', { validatorName: 'Spectrum Staking', voting: false, lastReward: 512n }),
    samplePosition('unstaking', { ...isOver, status: 'unstaking', endsAt, validatorName: 'nordstar' }),
    samplePosition('withdrawable', { ...isOver, status: 'withdrawable', validatorName: 'Staker Space' }),
    samplePosition('other', {
      lamports: 2_282_880n,
      status: 'withdrawable',
      settling: true,
      validatorName: null,
      voting: null,
      canUnstake: false,
    }),
  ];
}

/**
 * For a fixed time pass `samplePositions(now)` along with `now`, because the default positions
 * read the clock themselves.
 */
export function sampleSnapshot(positions = samplePositions(), now = Date.now()): StakingSnapshot {
  return new StakingSnapshot({
    positions,
    minimum: sol,
    readAt: new Date(now),
    epochEndsAt: new Date(now + 31 * hour),
  });
}

/**
 * The commissions cover a whole number, a fraction, zero and null, which must not read as 0.
 */
export const sampleValidators: readonly StakeValidator[] = [
  { vote: 'vote-1', name: 'Staker Space', commission: 5 },
  { vote: 'vote-2', name: 'Polkachu', commission: 7.5 },
  { vote: 'vote-3', name: 'Spectrum Staking', commission: 0 },
  { vote: 'vote-4', name: 'nordstar', commission: null },
];
