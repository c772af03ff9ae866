/*
 * Reads and rewrites the state inside a stake account's data. withReward decodes it, raises the
 * delegated stake and the balance by the same sum, and returns a new account, so the one passed in
 * stays as it was.
 */
import type { Address, EncodedAccount } from '@solana/kit';
import {
  getStakeStateAccountDecoder,
  getStakeStateAccountEncoder,
  type StakeStateV2,
} from '@solana-program/stake';

export const stakeProgram = 'Stake11111111111111111111111111111111111111' as Address;

export function readStakeState(account: EncodedAccount): StakeStateV2 {
  return getStakeStateAccountDecoder().decode(account.data).state;
}

/** The account with a greater delegation, and with the coins for it. */
export function withReward(account: EncodedAccount, reward: bigint): EncodedAccount {
  const state = readStakeState(account);
  if (state.__kind !== 'Stake') {
    throw new TypeError(`${account.address} is not delegated`);
  }
  const [meta, { creditsObserved, delegation }, flags] = state.fields;
  const stake = { creditsObserved, delegation: { ...delegation, stake: delegation.stake + reward } };
  // Copying the old data first keeps its length and whatever bytes lie beyond the encoded state.
  const data = new Uint8Array(account.data);
  data.set(getStakeStateAccountEncoder().encode({ state: { ...state, fields: [meta, stake, flags] } }));
  return { ...account, data, lamports: (account.lamports + reward) as EncodedAccount['lamports'] };
}
