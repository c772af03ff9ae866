import type { StakeStatus } from '../../staking_snapshot';
import type { SolanaStakeAccount } from '../state/solana_stake_account';

/** Stakes start and stop when an epoch ends. One that is stopped in the epoch in which it started never worked. */
export function stakeStatusOf(
  { from, until, voter }: Pick<SolanaStakeAccount, 'from' | 'until' | 'voter'>,
  epoch: number,
): StakeStatus {
  if (voter === null || from === null) {
    return 'withdrawable';
  }
  if (until === null) {
    return from < epoch ? 'active' : 'starting';
  }
  return from === until || until < epoch ? 'withdrawable' : 'unstaking';
}

/** Whether only its custodian could withdraw it at this time, in milliseconds since the epoch. */
export function isStakeLocked(
  { custodian, lockEpoch, lockUntil }: Pick<SolanaStakeAccount, 'custodian' | 'lockEpoch' | 'lockUntil'>,
  { epoch, now, wallet }: { readonly epoch: number; readonly now: number; readonly wallet: string },
): boolean {
  return custodian !== wallet && (epoch < lockEpoch || Math.floor(now / 1_000) < lockUntil);
}
