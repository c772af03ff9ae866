import { solanaValidators } from '#/config/solana_validators';
import type { StakePosition, StakeStatus } from '../../staking_snapshot';
import type { SolanaState } from '../state/solana_state';
import { epochEndOf } from './stake_epoch';
import type { StakeNetwork } from './stake_network';
import { stakeStatusOf } from './stake_status';
import type { StakeSteps } from './stake_steps';

const groups: Readonly<Record<StakeStatus, number>> = {
  starting: 0,
  active: 0,
  unstaking: 1,
  withdrawable: 2,
};

/** What works comes first, and the largest of it. None until the network has told its epoch. */
export function stakePositions(
  state: SolanaState,
  steps: StakeSteps,
  { voting }: StakeNetwork,
): readonly StakePosition[] {
  const { stakeEpoch } = state;
  if (!stakeEpoch) {
    return [];
  }
  const epochEnd = new Date(epochEndOf(stakeEpoch));
  const { accounts, settling } = steps.over(state);
  const positions = [...accounts.values()].map((account): StakePosition => {
    const { address, lamports, staker, voter } = account;
    const status = stakeStatusOf(account, stakeEpoch.epoch);
    const isSettling = settling.has(address);
    return {
      address,
      lamports,
      status,
      validatorName: solanaValidators.find(({ vote }) => vote === voter)?.name ?? null,
      voting: voter === null ? null : (voting.get(voter) ?? null),
      lastReward: state.stakeRewards.get(address) ?? null,
      endsAt: status === 'starting' || status === 'unstaking' ? epochEnd : null,
      canUnstake: !isSettling && staker === state.address && groups[status] === 0,
      settling: isSettling,
    };
  });
  return positions.sort((one, other) => {
    const byGroup = groups[one.status] - groups[other.status];
    return byGroup === 0 ? Number(other.lamports - one.lamports) : byGroup;
  });
}
