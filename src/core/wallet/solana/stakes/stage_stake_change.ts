import { StakeRefusedException } from '../../../error/stake_refused';
import { InsufficientFundsException } from '../../../error/transaction_errors';
import { epochIn } from '../rpc/epoch_in';
import { confirmed, pairIn, parsed } from '../rpc/solana_answers';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpc } from '../rpc/solana_rpc';
import { priceSolanaSend } from '../sends/price_solana_send';
import { rentRefusal } from '../sends/rent_refusal';
import { startPricing } from '../sends/solana_fees';
import { sol } from '../sends/solana_send_refusals';
import type { SolanaStakeAction } from '../sends/solana_stake_action';
import { cannotPayFees, notEnoughForFee } from '../sends/solana_stake_refusals';
import type { StagedSolanaSend } from '../sends/staged_solana_send';
import type { SolanaAccess } from '../solana_access';
import { SolanaAccountState } from '../solana_account_state';
import { lamportsInFlight } from '../state/solana_holdings';
import type { SolanaStakeAccount } from '../state/solana_stake_account';
import { stakeAccountIn } from './stake_account_in';
import { isStakeLocked, stakeStatusOf } from './stake_status';

/** Puts a transaction together after which the stake stops earning. */
export function stageUnstake(access: SolanaAccess, address: string): Promise<StagedSolanaSend> {
  return naming('Could not price the unstake', async () => {
    const position = await readPosition(access, address);
    const { epoch, stake } = position;
    const status = stakeStatusOf(stake, epoch);
    if (stake.staker !== access.state().address || (status !== 'starting' && status !== 'active')) {
      throw new StakeRefusedException(`This stake can't be unstaked now (${status})`, 'notNow');
    }
    return stageChange(access, position, { kind: 'unstake', address });
  });
}

/** The same for one that brings back all that lies in the stake account. `now` is in milliseconds since the epoch. */
export function stageWithdraw(
  access: SolanaAccess,
  address: string,
  now: () => number,
): Promise<StagedSolanaSend> {
  return naming('Could not price the withdrawal', async () => {
    const position = await readPosition(access, address);
    const { epoch, stake } = position;
    if (stakeStatusOf(stake, epoch) !== 'withdrawable') {
      throw new StakeRefusedException("This stake can't be withdrawn yet", 'notNow');
    }
    if (isStakeLocked(stake, { epoch, now: now(), wallet: access.state().address })) {
      throw new StakeRefusedException('This stake is locked', 'locked');
    }
    return stageChange(access, position, { kind: 'withdraw', address, lamports: stake.lamports });
  });
}

interface PositionRead {
  readonly rpc: SolanaRpc;
  /** The wallet's own; null when it has none. */
  readonly account: SolanaAccountState | null;
  readonly stake: SolanaStakeAccount;
  readonly epoch: number;
  readonly rentMinimum: bigint;
  readonly pricing: Promise<number>;
}

async function readPosition(access: SolanaAccess, address: string): Promise<PositionRead> {
  const { address: wallet } = access.state();
  const rpc = await access.rpc();
  const pricing = startPricing(access, [wallet, address]);
  const [accounts, epochInfo, ...rent] = await rpc.batch([
    ['getMultipleAccounts', [[wallet, address], parsed]],
    ['getEpochInfo', [confirmed]],
    ...access.rentMinimum.calls,
  ]);
  const [accountValue, stakeValue] = pairIn(accounts);
  const stake = stakeAccountIn(address, stakeValue);
  if (stake?.withdrawer !== wallet) {
    throw new StakeRefusedException('That is not a stake this wallet can withdraw', 'notNow');
  }
  return {
    rpc,
    account: SolanaAccountState.fromValue(accountValue),
    stake,
    epoch: Number(epochIn(epochInfo)),
    rentMinimum: access.rentMinimum.read(rent),
    pricing,
  };
}

async function stageChange(
  access: SolanaAccess,
  { account, pricing, rentMinimum, rpc }: PositionRead,
  action: Exclude<SolanaStakeAction, { kind: 'stake' }>,
): Promise<StagedSolanaSend> {
  if (!account) {
    throw new InsufficientFundsException('This Solana address holds no SOL for the network fee');
  }
  if (!account.isPlainWallet) {
    throw cannotPayFees();
  }
  const state = access.state();
  const plan = { payment: action, references: [], memo: null };
  const { costs } = await priceSolanaSend(rpc, { payer: state.address, plan, rentMinimum }, pricing);
  const available = account.lamports - lamportsInFlight(state);
  const back = action.kind === 'withdraw' ? action.lamports : 0n;
  if (costs.fee > available) {
    throw notEnoughForFee();
  }
  const left = available - costs.fee + back;
  if (left > 0n && left < rentMinimum) {
    throw rentRefusal('sender', rentMinimum);
  }
  return { asset: sol, to: action.address, amount: back, setup: 0n, recipientGets: null, plan, ...costs };
}
