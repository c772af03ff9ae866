/*
 * Leads one stake through its whole life on a chain and checks each stage through the methods of a
 * node. It is created and delegated in one transaction, earns, stops earning with a late
 * validator, is deactivated and finally withdrawn. The steps build on each other: each endEpoch
 * call moves the epoch that later expectations count from.
 */
import { type Address, createAddressWithSeed, type Instruction } from '@solana/kit';
import {
  getDeactivateInstruction,
  getDelegateStakeInstruction,
  getInitializeInstruction,
  getWithdrawInstruction,
} from '@solana-program/stake';
import { getCreateAccountWithSeedInstruction } from '@solana-program/system';
import { expect, test } from 'vitest';
import { nobody } from './nobody';
import { SolanaChain } from './solana_chain';
import { SolanaNode } from './solana_node';
import { stakeProgram } from './stake_state';

const refused = (error: object) => `The chain refuses it: ${JSON.stringify(error)}`;

test('a stake earns after its first epoch, while its validator votes, and can be had back after its last', async () => {
  const chain = new SolanaChain();
  const { methods } = new SolanaNode(null, chain);
  const { stranger: staker } = chain;
  const validator = chain.validator('Staker Space');
  const vote = validator.vote as Address;
  const seeded = { seed: 'stake:0', programAddress: stakeProgram };
  const stake = await createAddressWithSeed({ ...seeded, baseAddress: staker.address });
  // Gives a function and sends nothing yet, so that expect can catch the refusal and the same
  // instruction can be tried again.
  const send = (instruction: Instruction) => () => chain.send([instruction]);
  const stop = send(getDeactivateInstruction({ stake, stakeAuthority: staker }));
  const take = (args: bigint) =>
    send(getWithdrawInstruction({ stake, recipient: staker.address, withdrawAuthority: staker, args }));
  // Byte 44 is where the withdrawer begins, after 4 bytes for the kind of state, 8 for the rent
  // reserve and 32 for the staker.
  const search = () =>
    methods.getProgramAccounts?.([
      stakeProgram,
      {
        encoding: 'jsonParsed',
        filters: [{ dataSize: 200 }, { memcmp: { offset: 44, bytes: staker.address } }],
      },
    ]);
  const rewardOf = (epoch: number) => methods.getInflationReward?.([[stake], { epoch }]);

  const amount = 1_000_000_000n + chain.rentFor(200);
  chain.send([
    getCreateAccountWithSeedInstruction({
      ...seeded,
      payer: staker,
      newAccount: stake,
      baseAccount: staker,
      base: staker.address,
      amount,
      space: 200,
    }),
    getInitializeInstruction({
      stake,
      arg0: { staker: staker.address, withdrawer: staker.address },
      arg1: { epoch: 0n, unixTimestamp: 0n, custodian: nobody },
    }),
    getDelegateStakeInstruction({ stake, vote, stakeAuthority: staker }),
  ]);
  // Has to be read before the epochs end. The stake is activated in this epoch and earns only in
  // later ones, hence null for the first and a reward for the second.
  const { epoch } = chain;
  chain.endEpoch();
  chain.endEpoch();
  // 1_000_000_000 × 330 × (10_000 − 500) / 10_000_000_000, for a commission of 5 %.
  const reward = 313_500n;
  expect([rewardOf(epoch), rewardOf(epoch + 1)]).toMatchObject([
    [null],
    [{ amount: reward, postBalance: amount + reward }],
  ]);
  validator.status = 'late';
  chain.endEpoch();
  expect(rewardOf(epoch + 2)).toEqual([null]);

  chain.isPayingRewards = true;
  expect(stop).toThrow(refused({ InstructionError: [0, { Custom: 16 }] }));
  chain.isPayingRewards = false;
  stop();
  // Deactivated in this very epoch, the stake stays locked until the epoch ends, so not even one
  // lamport comes out.
  expect(take(1n)).toThrow(refused({ InstructionError: [0, 'InsufficientFunds'] }));
  chain.endEpoch();
  const delegation = { voter: vote, stake: `${1_000_000_000n + reward}`, deactivationEpoch: `${epoch + 3}` };
  expect(search()).toMatchObject([
    { pubkey: stake, account: { data: { parsed: { type: 'delegated', info: { stake: { delegation } } } } } },
  ]);
  // Taking everything leaves an account without lamports, which the search no longer finds.
  take(amount + reward)();
  expect(search()).toEqual([]);
});
