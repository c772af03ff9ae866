import { solanaValidators } from '#/config/solana_validators';
import { StakeRefusedException } from '../../../error/stake_refused';
import { InsufficientFundsException, TransactionException } from '../../../error/transaction_errors';
import type { StakeOrder } from '../../wallet_capabilities';
import { answerValue, answerValues, chunksOf, integerOf, withoutData } from '../rpc/solana_answers';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpc } from '../rpc/solana_rpc';
import { priceSolanaSend } from '../sends/price_solana_send';
import { signatureFee, startPricing } from '../sends/solana_fees';
import type { SolanaSendPlan } from '../sends/solana_send_plan';
import { sol } from '../sends/solana_send_refusals';
import { stakeAccountSize } from '../sends/solana_stake_instructions';
import { cannotPayFees, notEnoughToStake } from '../sends/solana_stake_refusals';
import type { StagedSolanaSend } from '../sends/staged_solana_send';
import type { SolanaAccess } from '../solana_access';
import { SolanaAccountState } from '../solana_account_state';
import { lamportsInFlight } from '../state/solana_holdings';
import { mostToStake, stakeReserveFor, stakeShortfall } from './stake_limits';
import { minimumStakeCall, type StakeNetwork, validatorCall } from './stake_network';

/** Puts a new stake together and prices it. Throws for all that the network would refuse. */
export async function stageStake(
  access: SolanaAccess,
  network: StakeNetwork,
  order: StakeOrder,
): Promise<StagedSolanaSend> {
  if (!solanaValidators.some(({ vote }) => vote === order.vote)) {
    throw new TransactionException(`${order.vote} is not in the validator list`);
  }
  return naming('Could not price the stake', () => stage(access, network, order));
}

async function stage(
  access: SolanaAccess,
  network: StakeNetwork,
  { amount, max, vote }: StakeOrder,
): Promise<StagedSolanaSend> {
  const state = access.state();
  const rpc = await access.rpc();
  const pricing = startPricing(access, [state.address]);
  const chain = await readChain(access, rpc, { network, vote });
  const { deposit, minimum, place, rentMinimum } = chain;
  const available = chain.lamports - lamportsInFlight(state);
  const reserve = stakeReserveFor(rentMinimum);
  const amountAt = (fee: bigint) => {
    const funds = { available, deposit, fee, reserve };
    const staked = max ? mostToStake(funds) : amount;
    requireEnough(stakeShortfall(staked, minimum, funds), { minimum, reserve });
    return staked;
  };
  const planFor = (staked: bigint): SolanaSendPlan => ({
    payment: { kind: 'stake', ...place, lamports: staked + deposit, vote, minimum },
    references: [],
    memo: null,
  });
  const trial = { payer: state.address, plan: planFor(amountAt(signatureFee)), rentMinimum };
  const { costs } = await priceSolanaSend(rpc, trial, pricing);
  const staked = amountAt(costs.fee);
  return {
    asset: sol,
    to: place.address,
    amount: staked,
    setup: deposit,
    recipientGets: null,
    plan: planFor(staked),
    ...costs,
  };
}

interface ChainForStake {
  readonly lamports: bigint;
  readonly minimum: bigint;
  readonly deposit: bigint;
  readonly rentMinimum: bigint;
  /** Where the stake can be opened. */
  readonly place: { readonly address: string; readonly funded: boolean; readonly number: number };
}

async function readChain(
  access: SolanaAccess,
  rpc: SolanaRpc,
  { network, vote }: { readonly network: StakeNetwork; readonly vote: string },
): Promise<ChainForStake> {
  const { address } = access.state();
  const seeds = await access.addresses.stakeSeeds(address);
  const rentCalls = access.rentMinimum.calls;
  const [accountAnswer, validator, minimumAnswer, depositAnswer, ...answers] = await rpc.batch([
    ['getAccountInfo', [address, withoutData]],
    validatorCall(vote),
    minimumStakeCall,
    ['getMinimumBalanceForRentExemption', [stakeAccountSize]],
    ...rentCalls,
    ...chunksOf(seeds).map((chunk) => ['getMultipleAccounts', [chunk, withoutData]] as const),
  ]);
  const account = SolanaAccountState.fromValue(answerValue(accountAnswer));
  const isVoting = network.readValidator(vote, validator) !== null;
  const minimum = network.readMinimum(minimumAnswer);
  const rentMinimum = access.rentMinimum.read(answers);
  const held = answerValues(answers.slice(rentCalls.length)).map(SolanaAccountState.fromValue);
  if (!account) {
    throw new InsufficientFundsException('This Solana address holds no SOL yet');
  }
  if (!account.isPlainWallet) {
    throw cannotPayFees();
  }
  if (!isVoting) {
    throw new StakeRefusedException('That validator has stopped voting', 'validatorNotVoting');
  }
  const places = seeds.map((seed, number) => ({ address: seed, number, account: held[number] ?? null }));
  const free = places.find((place) => place.account === null || place.account.isPlainWallet);
  if (!free) {
    throw new TransactionException(`This wallet has ${seeds.length} stake accounts open; withdraw one first`);
  }
  return {
    lamports: account.lamports,
    minimum,
    deposit: integerOf(depositAnswer),
    rentMinimum,
    place: { address: free.address, number: free.number, funded: free.account !== null },
  };
}

function requireEnough(
  shortfall: ReturnType<typeof stakeShortfall>,
  { minimum, reserve }: { readonly minimum: bigint; readonly reserve: bigint },
): void {
  switch (shortfall) {
    case 'belowMinimum':
      throw new StakeRefusedException("Under the network's minimum stake", 'belowMinimum', minimum);
    case 'notEnough':
      throw notEnoughToStake();
    case 'keepsTooLittle':
      throw new StakeRefusedException(
        'The stake would leave too little to unstake later',
        'keepForFees',
        reserve,
      );
    case null:
  }
}
