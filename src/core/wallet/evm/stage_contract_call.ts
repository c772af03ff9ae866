import type { Asset } from '../../assets/asset';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import { ContractRevertException, InsufficientFundsException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { callDataBytes } from '../accounts/erc20_call_data';
import { estimateEvmFeeRates } from './estimate_evm_fee_rates';
import type { EvmAccess } from './evm_access';
import {
  allAtOnce,
  estimateGas,
  type GasQuestion,
  readBaseFee,
  readEther,
  readFreeNonce,
} from './evm_chain_reads';
import { eip1559FeesForRate } from './evm_fees';
import type { ReplacedTransaction, StagedEvmTransaction } from './evm_pending_transaction';
import type { EvmRpc } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';
import { type IsCurrent, requireSigningSession } from './evm_session';

export interface EvmContractCall {
  /** In hexadecimal. */
  readonly data: string;
  readonly to: string;
  readonly valueWei: bigint;
  /** What the activity shows that the call spends. */
  readonly spendsAsset: Asset | null;
  readonly spendsAmount: bigint | null;
  /** Stands in when the node can't estimate. */
  readonly gasLimitFallback?: bigint;
  /** Goes before a lower estimate. */
  readonly gasLimitFloor?: bigint | null;
  readonly isCurrent?: IsCurrent;
}

/** Builds and signs a call, at the normal speed. It takes the place of `replaced`, if there is one. */
export async function stageContractCall(
  access: EvmAccess,
  call: EvmContractCall,
  replaced: ReplacedTransaction | null,
): Promise<StagedEvmTransaction> {
  const { data, isCurrent, spendsAsset, to, valueWei: value } = call;
  const account = access.account();
  const { address: from } = account;
  requireSigningSession(access, isCurrent);
  const rpc = await access.rpc();
  const [nonce, { normal: rate }, baseFee, gasLimit, balance] = await allAtOnce([
    readFreeNonce(rpc, from, replaced),
    estimateEvmFeeRates(access),
    readBaseFee(rpc),
    gasLimitOf(rpc, { from, to, value, data }, call),
    readEther(rpc, from),
  ]);
  requireSigningSession(access, isCurrent);
  const fees = eip1559FeesForRate(baseFee, rate, replaced);
  const maxFee = gasLimit * fees.maxFeePerGas;
  if (balance < value + maxFee) {
    throw value > 0n
      ? new InsufficientFundsException('Insufficient funds for this amount plus the network fee')
      : new NativeFeeShortfallException(
          'Not enough ETH to cover the network fee for this contract call',
          nativeAsset(CoinType.ethereum),
        );
  }
  return {
    signed: account.signEip1559({ ...fees, data: callDataBytes(data), gasLimit, nonce, to, value }),
    nonce,
    amount: value,
    fee: gasLimit * (baseFee + fees.maxPriorityFeePerGas),
    maxFee,
    maxFeePerGas: fees.maxFeePerGas,
    spending: spendsAsset && { asset: spendsAsset, amount: call.spendsAmount ?? 0n, purpose: null },
    isCurrent,
  };
}

async function gasLimitOf(
  rpc: EvmRpc,
  question: GasQuestion,
  { gasLimitFallback, gasLimitFloor }: EvmContractCall,
): Promise<bigint> {
  const gas = await estimateGas(rpc, question).catch((error) => {
    if (error instanceof EvmRpcException) {
      throw new ContractRevertException(`The contract rejected this call: ${error.message}`, error.data);
    }
    if (gasLimitFallback === undefined) {
      throw error;
    }
    AppLogger.w(
      `EvmWallet: gas estimation unreachable, using the caller's fallback budget ${gasLimitFallback}: ${error}`,
    );
    return gasLimitFallback;
  });
  return gasLimitFloor && gasLimitFloor > gas ? gasLimitFloor : gas;
}
