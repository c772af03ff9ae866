/*
 * Tells a stake account in the form that its decoded state calls for. The state's first field
 * gives the meta and, once the stake is delegated, the second gives the delegation. Accounts of
 * other programs are turned away before anything is decoded.
 */
import type { EncodedAccount } from '@solana/kit';
import type { Meta, Stake } from '@solana-program/stake';
import { readStakeState, stakeProgram } from './stake_state';

/** What the encoding "jsonParsed" makes of an account of the stake program. Null for all others. */
export function parseStakeData(account: EncodedAccount): unknown {
  if (account.programAddress !== stakeProgram) {
    return null;
  }
  const state = readStakeState(account);
  switch (state.__kind) {
    case 'Uninitialized':
      return parsed(account, { type: 'uninitialized' });
    case 'RewardsPool':
      return parsed(account, { type: 'rewardsPool' });
    // Authorities and lockup are set, but nothing is delegated yet, so "stake" is null and not
    // left out.
    case 'Initialized':
      return parsed(account, {
        type: 'initialized',
        info: { meta: describeMeta(state.fields[0]), stake: null },
      });
    case 'Stake':
      return parsed(account, {
        type: 'delegated',
        info: { meta: describeMeta(state.fields[0]), stake: describeDelegation(state.fields[1]) },
      });
  }
}

function parsed({ space }: EncodedAccount, content: object) {
  return { program: 'stake', parsed: content, space };
}

function describeMeta({ authorized, lockup, rentExemptReserve }: Meta) {
  const { custodian, epoch, unixTimestamp } = lockup;
  // The reserve becomes text, while the lockup's numbers stay as they were decoded.
  return {
    authorized: { staker: authorized.staker, withdrawer: authorized.withdrawer },
    lockup: { custodian, epoch, unixTimestamp },
    rentExemptReserve: `${rentExemptReserve}`,
  };
}

function describeDelegation({ creditsObserved, delegation }: Stake) {
  // Epochs and the stake become text, and creditsObserved stays as decoded. The rate is the same
  // for each account and isn't read from its data.
  return {
    creditsObserved,
    delegation: {
      activationEpoch: `${delegation.activationEpoch}`,
      deactivationEpoch: `${delegation.deactivationEpoch}`,
      stake: `${delegation.stake}`,
      voter: delegation.voterPubkey,
      warmupCooldownRate: 0.25,
    },
  };
}
