import { SolanaProtocol } from '../../../money/coin_protocol';

interface StakeFunds {
  /** All in lamports. */
  readonly available: bigint;
  readonly fee: bigint;
  /** Keeps the new account; it comes back with the stake. */
  readonly deposit: bigint;
  /** Stays in the wallet, so that it can pay for unstaking. */
  readonly reserve: bigint;
}

export type StakeShortfall = 'belowMinimum' | 'notEnough' | 'keepsTooLittle';

export function stakeReserveFor(rentMinimum: bigint): bigint {
  const { stakeReserveAtomic, stakeReserveOverMinimumAtomic } = SolanaProtocol;
  const isEnough = stakeReserveAtomic >= rentMinimum + stakeReserveOverMinimumAtomic;
  return isEnough ? stakeReserveAtomic : rentMinimum + stakeReserveOverMinimumAtomic;
}

export function mostToStake({ available, deposit, fee, reserve }: StakeFunds): bigint {
  const most = available - deposit - fee - reserve;
  return most > 0n ? most : 0n;
}

export function stakeShortfall(
  amount: bigint,
  minimum: bigint,
  { available, deposit, fee, reserve }: StakeFunds,
): StakeShortfall | null {
  const left = available - amount - deposit - fee;
  if (amount < minimum) {
    return 'belowMinimum';
  }
  if (left < 0n) {
    return 'notEnough';
  }
  return left < reserve ? 'keepsTooLittle' : null;
}
