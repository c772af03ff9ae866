/*
 * Builds the encoded account of a running stake directly, without any instruction being executed.
 * One wallet becomes both staker and withdrawer, no lockup applies, and the delegation covers just
 * the given lamports while the rent deposit comes on top.
 */
import type { Address, EncodedAccount } from '@solana/kit';
import { getStakeStateAccountEncoder } from '@solana-program/stake';
import { nobody } from './nobody';
import { stakeProgram } from './stake_state';

const length = 200;
const deposit = 2_282_880n;
/**
 * The greatest unsigned 64-bit number, which as a deactivation epoch says that nobody has stopped
 * the stake.
 */
const never = 2n ** 64n - 1n;

interface StakeDescription {
  /** Whose it is. */
  readonly owner: string;
  /** With whom, by the vote account. */
  readonly vote: string;
  readonly lamports: bigint;
  /** The epoch in which it began. */
  readonly from: number;
}

/** A stake as if somebody had made it, for `chain.setAccount`. */
export function stakeAccount(
  address: string,
  { from, lamports, owner, vote }: StakeDescription,
): EncodedAccount {
  const wallet = owner as Address;
  const meta = {
    rentExemptReserve: deposit,
    authorized: { staker: wallet, withdrawer: wallet },
    lockup: { unixTimestamp: 0n, epoch: 0n, custodian: nobody },
  };
  const delegation = {
    voterPubkey: vote as Address,
    stake: lamports,
    activationEpoch: BigInt(from),
    deactivationEpoch: never,
    reserved: Array<number>(8).fill(0),
  };
  const stake = { delegation, creditsObserved: 0n };
  // Starts as zeros at full size, so the account keeps its 200 bytes however long the encoded
  // state is.
  const data = new Uint8Array(length);
  data.set(
    getStakeStateAccountEncoder().encode({
      state: { __kind: 'Stake', fields: [meta, stake, { bits: 0 }] },
    }),
  );
  // For 1_000_000_000 delegated lamports the account holds 1_002_282_880.
  return {
    address: address as Address,
    data,
    executable: false,
    lamports: (lamports + deposit) as EncodedAccount['lamports'],
    programAddress: stakeProgram,
    space: BigInt(length),
  };
}
