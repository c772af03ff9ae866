import { type Address, createAddressWithSeed } from '@solana/kit';
import { getInitializeInstruction } from '@solana-program/stake';
import { getCreateAccountWithSeedInstruction } from '@solana-program/system';
import { expect, test, vi } from 'vitest';
import { solanaValidators } from '#/config/solana_validators';
import { BroadcastUncertainException } from '../../../error/transaction_errors';
import { activityOf, totalOf } from '../../testing/token_wallet_parts';
import { solanaStakeAddress } from '../solana_derived_addresses';
import { stakeProgram } from '../solana_programs';
import type { SolanaWallet } from '../solana_wallet';
import { oneSol, startSolanaWorld } from '../testing/solana_world';

const patience = { timeout: 10_000, interval: 50 };
const [first, second] = solanaValidators.map(({ vote }) => vote) as [string, string];

async function positionsOf(wallet: SolanaWallet, refresh = true) {
  if (refresh) {
    // Waits for a read that runs already: it may have asked before the test changed the chain.
    await wallet.stakingSnapshot({ refresh });
  }
  return (await wallet.stakingSnapshot({ refresh })).positions;
}

test('a stake starts, earns, stops and comes back, and every figure follows', async () => {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 12n * oneSol });
  expect(await wallet.stakingSnapshot()).toMatchObject({ positions: [], minimum: oneSol });
  const stake = await wallet.buildStake({ amount: 10n * oneSol, max: false, vote: first });
  const deposit = chain.rentFor(200);
  expect(stake).toMatchObject({ amount: 10n * oneSol, sendTerms: { accountSetup: deposit } });
  const sent = stake.commit();
  await vi.waitFor(async () => expect(await wallet.stakedBalance()).toBe(10n * oneSol + deposit), patience);
  expect(await positionsOf(wallet, false)).toMatchObject([
    { status: 'starting', settling: true, canUnstake: false, validatorName: 'Staker Space' },
  ]);
  await sent;
  const left = 2n * oneSol - deposit - stake.fee;
  expect(await totalOf(wallet)).toBe(left);
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(left);
  const [starting] = await positionsOf(wallet, false);
  expect(starting).toMatchObject({ status: 'starting', settling: false, canUnstake: true, voting: true });
  const address = starting?.address ?? '';
  await expect(wallet.buildWithdraw(address)).rejects.toMatchObject({ refusal: 'notNow' });

  chain.endEpoch();
  expect(await positionsOf(wallet)).toMatchObject([{ status: 'active', endsAt: null, lastReward: null }]);
  chain.endEpoch();
  const [active] = await positionsOf(wallet);
  const reward = active?.lastReward ?? 0n;
  expect(reward).toBeGreaterThan(0n);
  expect(active?.lamports).toBe(10n * oneSol + deposit + reward);

  const unstake = await wallet.buildUnstake(address);
  expect([unstake.amount, unstake.sendTerms.accountSetup]).toEqual([0n, null]);
  await unstake.commit();
  expect(await positionsOf(wallet, false)).toMatchObject([{ status: 'unstaking', canUnstake: false }]);
  await expect(wallet.buildUnstake(address)).rejects.toThrow("can't be unstaked now (unstaking)");
  chain.endEpoch();
  expect(await positionsOf(wallet)).toMatchObject([{ status: 'withdrawable', settling: false }]);

  const withdrawal = await wallet.buildWithdraw(address);
  expect(withdrawal.amount).toBeGreaterThan(10n * oneSol + deposit + reward);
  await withdrawal.commit();
  expect(await wallet.stakedBalance()).toBe(0n);
  const all = left - unstake.fee - withdrawal.fee + withdrawal.amount;
  expect(await totalOf(wallet)).toBe(all);
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(all);
  expect(await activityOf(wallet)).toMatchObject([
    { purpose: 'stakeWithdrawal' },
    { purpose: 'unstake' },
    { purpose: 'stake' },
    {},
  ]);
});

test('what another phone stakes and takes back is counted once, as soon as the balance has changed', async () => {
  const { chain, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 5n * oneSol });
  const other = walletAt('/support/wallet_2');
  await other.restore({ seed: await wallet.getRestoreInfo(), passphrase: '' });
  await other.startSync();
  await other.syncNow();
  const wealth = async () => {
    await wallet.syncNow();
    await vi.waitFor(
      async () => expect(await wallet.stakedBalance()).toBe(await other.stakedBalance()),
      patience,
    );
    return ((await totalOf(wallet)) ?? 0n) + (await wallet.stakedBalance());
  };

  const stake = await other.buildStake({ amount: 2n * oneSol, max: false, vote: first });
  await stake.commit();
  expect(await wealth()).toBe(5n * oneSol - stake.fee);
  chain.validator('Staker Space').status = 'gone';
  const [position] = await positionsOf(other);
  expect(position?.voting).toBe(false);
  const unstake = await other.buildUnstake(position?.address ?? '');
  await unstake.commit();
  const withdrawal = await other.buildWithdraw(position?.address ?? '');
  await withdrawal.commit();
  expect(await wealth()).toBe(5n * oneSol - stake.fee - unstake.fee - withdrawal.fee);
});

test('a stake whose outcome was unclear is not made twice: who orders it again hears of the first', async () => {
  const { chain, clock, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 5n * oneSol });
  const order = { amount: oneSol, max: false, vote: first };
  const stake = await wallet.buildStake(order);
  node.dropsTransactions = true;
  const lost = expect(stake.commit()).rejects.toThrow(BroadcastUncertainException);
  await vi.waitUntil(() => node.requests.includes('sendTransaction'), patience);
  await wallet.close();
  await lost;

  const again = walletAt();
  await again.open();
  expect(await again.stakedBalance()).toBe(oneSol + chain.rentFor(200));
  await expect(again.buildStake(order)).rejects.toMatchObject({ refusal: 'mayArrive' });
  const other = await again.buildStake({ ...order, vote: second });
  node.dropsTransactions = false;
  clock.advance(2_000);
  await again.startSync();
  const opened = () => chain.accountsAt(stakeProgram as Address, chain.slot);
  await vi.waitFor(() => expect(opened()).toHaveLength(1), patience);
  await expect(other.commit()).rejects.toThrow('The stake account address was taken meanwhile');
  await expect(again.buildStake(order)).rejects.toMatchObject({ refusal: 'hasArrived' });
  await again.syncNow();
  expect(await positionsOf(again)).toMatchObject([{ lamports: oneSol + chain.rentFor(200) }]);
  await (await again.buildStake(order)).commit();
  expect(opened()).toHaveLength(2);
});

test('a stake stays in sight when nobody has told of the stakes since, and the wallet opens without a network', async () => {
  const { chain, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 5n * oneSol });
  const stake = await wallet.buildStake({ amount: oneSol, max: false, vote: first });
  node.faults = { getStakeMinimumDelegation: { status: 503 }, getMultipleAccounts: { status: 503 } };
  await stake.commit();
  await wallet.close();
  await node.stop();
  const again = walletAt();
  await again.open();
  expect(await again.stakedBalance()).toBe(oneSol + chain.rentFor(200));
});

test('SOL that somebody sent to a stake address is no obstacle', async () => {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 5n * oneSol });
  const order = { amount: oneSol, max: false };
  await (await wallet.buildStake({ ...order, vote: first })).commit();
  const gift = 10_000_000n;
  chain.pay(await solanaStakeAddress(await wallet.getAddress(), 1), gift);
  await (await wallet.buildStake({ ...order, vote: second })).commit();
  await wallet.syncNow();
  const held = oneSol + chain.rentFor(200);
  expect(await positionsOf(wallet)).toMatchObject([
    { lamports: held + gift, validatorName: 'Polkachu' },
    { lamports: held, validatorName: 'Staker Space' },
  ]);
});

test('all can be staked but what pays for unstaking, and each refusal says why', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: 3n * oneSol });
  const build = (amount: bigint, vote = first) => wallet.buildStake({ amount, max: false, vote });
  const all = await wallet.buildStake({ amount: 0n, max: true, vote: first });
  const reserve = 1_000_000n;
  expect(all.amount).toBe(3n * oneSol - chain.rentFor(200) - all.fee - reserve);
  await expect(build(all.amount)).resolves.toBeDefined();
  await expect(build(all.amount + 1n)).rejects.toMatchObject({ refusal: 'keepForFees', amount: reserve });
  await expect(build(3n * oneSol)).rejects.toThrow('Not enough SOL for this stake');
  await expect(build(oneSol - 1n)).rejects.toMatchObject({ refusal: 'belowMinimum', amount: oneSol });
  await expect(build(oneSol, stakeProgram)).rejects.toThrow('is not in the validator list');

  chain.validator('Staker Space').status = 'late';
  chain.validator('Spectrum Staking').commission = 10_000; // Nothing is left for those who stake there.
  await expect(build(oneSol)).rejects.toMatchObject({ refusal: 'validatorNotVoting' });
  expect((await wallet.stakeValidators()).map(({ commission, name }) => [name, commission])).toEqual([
    ['Polkachu', 5.5],
    ['nordstar', 7],
    ['Orca', 8],
    ['StakeCraft', 10],
  ]);

  const staged = await build(oneSol, second);
  chain.isPayingRewards = true;
  await expect(build(oneSol, second)).rejects.toMatchObject({ refusal: 'rewardsPaying' });
  await expect(staged.commit()).rejects.toMatchObject({ refusal: 'rewardsPaying' });
  expect([await wallet.stakedBalance(), await totalOf(wallet)]).toEqual([0n, 3n * oneSol]);

  await node.stop();
  await expect(build(oneSol)).rejects.toThrow('Could not price the stake');
  await expect(wallet.stakingSnapshot({ refresh: true })).rejects.toThrow('Could not read the stakes');
  await expect(wallet.stakeValidators()).rejects.toThrow('Could not read the validators');
});

test('a stake that somebody else made for the wallet is found, and stays where nodes refuse to search', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const withdrawer = (await wallet.getAddress()) as Address;
  const { stranger } = chain;
  const seed = 'for a friend';
  const programAddress = stakeProgram as Address;
  const stake = await createAddressWithSeed({ baseAddress: stranger.address, programAddress, seed });
  chain.send([
    getCreateAccountWithSeedInstruction({
      payer: stranger,
      newAccount: stake,
      baseAccount: stranger,
      base: stranger.address,
      amount: 2n * oneSol,
      programAddress,
      seed,
      space: 200,
    }),
    getInitializeInstruction({
      stake,
      arg0: { staker: stranger.address, withdrawer },
      arg1: { epoch: 2n ** 64n - 1n, unixTimestamp: 0n, custodian: stranger.address },
    }),
  ]);
  const found = [{ address: stake, lamports: 2n * oneSol, status: 'withdrawable', canUnstake: false }];
  expect(await positionsOf(wallet)).toMatchObject(found);
  const [getProgramAccounts, getRecentPerformanceSamples] = [undefined, undefined];
  Object.assign(node.methods, { getProgramAccounts, getRecentPerformanceSamples });
  expect(await positionsOf(wallet)).toMatchObject(found);
  await expect(wallet.buildWithdraw(stake)).rejects.toMatchObject({ refusal: 'locked' });
  Object.assign(node.methods, { getMultipleAccounts: () => ({ value: null }) });
  await expect(positionsOf(wallet)).rejects.toThrow('Could not read the stakes');
  expect(await positionsOf(wallet, false)).toMatchObject(found);
});
