import { isValidEvmAddress } from '../../address/codecs/is_valid_evm_address';
import type { Asset } from '../../assets/asset';
import { AssetRegistry } from '../../assets/asset_registry';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import { SendBlockedException } from '../../error/send_blocked';
import { InsufficientFundsException, TransactionException } from '../../error/transaction_errors';
import { decodeAbiUint } from '../accounts/abi_answers';
import { callDataBytes, erc20DecimalsCallData, erc20TransferCallData } from '../accounts/erc20_call_data';
import { requireDecimals } from '../accounts/require_decimals';
import type { RatePricedOrder } from '../wallet_capabilities';
import { erc20ContractOf } from './erc20_asset_id';
import type { EvmAccess } from './evm_access';
import {
  allAtOnce,
  estimateGas,
  readBaseFee,
  readErc20Balance,
  readEther,
  readFreeNonce,
} from './evm_chain_reads';
import { eip1559FeesForRate } from './evm_fees';
import { nodeFailure, refusalWhileStaging } from './evm_node_errors';
import type { ReplacedTransaction, StagedEvmTransaction } from './evm_pending_transaction';
import type { EvmRpc } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';
import { requireSigningSession } from './evm_session';

interface Plan {
  readonly data: string;
  readonly gasLimit: bigint;
  readonly to: string;
  /** By the Ether that the fee leaves. Throws when that is too little. */
  amountWith(rest: bigint): bigint;
}

interface Way {
  /** Of a token. */
  readonly contract: string | null;
  readonly recipient: string;
  readonly replaced: ReplacedTransaction | null;
}

interface Payment {
  readonly amount: bigint;
  readonly asset: Asset;
  readonly from: string;
  readonly recipient: string;
  readonly isSweep: boolean;
}

const ether = nativeAsset(CoinType.ethereum);

/** Builds and signs a payment of Ether or a token. It takes the place of `replaced`, if there is one. */
export async function stageTransfer(
  access: EvmAccess,
  order: RatePricedOrder,
  replaced: ReplacedTransaction | null,
): Promise<StagedEvmTransaction> {
  const contract = erc20ContractOf(order.asset.id);
  if (order.asset.id !== ether.id && contract === null) {
    throw new RangeError(`EvmWallet cannot send ${order.asset.id} — not ETH or an ERC-20 asset id`);
  }
  access.account();
  const recipient = order.destination.trim();
  if (!isValidEvmAddress(recipient)) {
    throw new TransactionException('That is not a valid Ethereum address (checksum mismatch or malformed)');
  }
  if (recipient.toLowerCase() === contract) {
    throw new SendBlockedException('That address is the token itself, not a wallet', 'mintAddress');
  }
  try {
    return await stage(access, order, { contract, recipient, replaced });
  } catch (error) {
    if (error instanceof TransactionException) {
      throw error;
    }
    throw error instanceof EvmRpcException
      ? refusalWhileStaging(error)
      : nodeFailure('Could not build the Ethereum transaction', error);
  }
}

async function stage(
  access: EvmAccess,
  { amount, asset, feeRate, sweep: isSweep = false }: RatePricedOrder,
  { contract, recipient, replaced }: Way,
): Promise<StagedEvmTransaction> {
  const account = access.account();
  const { address: from } = account;
  const rpc = await access.rpc();
  const payment = { amount, asset, from, recipient, isSweep };
  const number = readFreeNonce(rpc, from, replaced);
  if (isSweep) {
    await number; // A balance from before would have what the last payment has spent, when that is mined just now.
  }
  const [nonce, baseFee, balance, plan] = await allAtOnce([
    number,
    readBaseFee(rpc),
    readEther(rpc, from),
    contract === null ? planEther(rpc, payment) : planToken(rpc, payment, contract),
  ]);
  requireSigningSession(access);
  const { data, gasLimit, to } = plan;
  const fees = eip1559FeesForRate(baseFee, feeRate, replaced);
  const maxFee = gasLimit * fees.maxFeePerGas;
  const paid = plan.amountWith(balance - maxFee);
  const value = contract === null ? paid : 0n;
  const isToSelf = recipient.toLowerCase() === from.toLowerCase();
  return {
    signed: account.signEip1559({ ...fees, data: callDataBytes(data), gasLimit, nonce, to, value }),
    nonce,
    amount: paid,
    fee: gasLimit * (baseFee + fees.maxPriorityFeePerGas),
    maxFee,
    maxFeePerGas: fees.maxFeePerGas,
    spending: isToSelf
      ? { asset: ether, amount: 0n, purpose: 'selfTransfer' }
      : { asset, amount: paid, purpose: null },
  };
}

async function planEther(rpc: EvmRpc, payment: Payment): Promise<Plan> {
  const { amount, from, isSweep, recipient: to } = payment;
  const gasLimit = await estimateGas(rpc, { from, to, value: isSweep ? 1n : amount });
  const amountWith = (rest: bigint) => {
    if (isSweep && rest <= 0n) {
      throw new InsufficientFundsException('Balance too small to cover the network fee');
    }
    if (!isSweep && amount > rest) {
      throw new InsufficientFundsException('Insufficient funds for this amount plus the network fee');
    }
    return isSweep ? rest : amount;
  };
  return { data: '0x', gasLimit, to, amountWith };
}

async function planToken(rpc: EvmRpc, payment: Payment, to: string): Promise<Plan> {
  const { asset, from, isSweep, recipient } = payment;
  const dataFor = (amount: bigint) => erc20TransferCallData(amount, recipient);
  const gasFor = (amount: bigint) => estimateGas(rpc, { from, to, value: 0n, data: dataFor(amount) });
  const gas = isSweep ? null : gasFor(payment.amount);
  gas?.catch(() => {}); // A balance that is too small is told first.
  const [held, decimals] = await Promise.all([readErc20Balance(rpc, to, from), readDecimals(rpc, asset, to)]);
  requireDecimals(asset, decimals);
  const balance = held ?? 0n;
  const amount = isSweep ? balance : payment.amount;
  if (amount <= 0n || balance < amount) {
    throw new InsufficientFundsException(`Insufficient ${asset.ticker} balance for this send`);
  }
  const gasLimit = await (gas ?? gasFor(amount));
  const amountWith = (rest: bigint) => {
    if (rest < 0n) {
      throw new NativeFeeShortfallException(
        'Not enough ETH to cover the network fee for this token send',
        ether,
      );
    }
    return amount;
  };
  return { data: dataFor(amount), gasLimit, to, amountWith };
}

/** Null for a token that doesn't say. */
async function readDecimals(rpc: EvmRpc, { id }: Asset, to: string): Promise<number | bigint | null> {
  const known = AssetRegistry.verifiedAsset(id);
  if (known) {
    return known.decimals;
  }
  try {
    return decodeAbiUint(String(await rpc.call('eth_call', [{ to, data: erc20DecimalsCallData }, 'latest'])));
  } catch (error) {
    if (error instanceof EvmRpcException && error.isByContract) {
      return null;
    }
    throw error;
  }
}
