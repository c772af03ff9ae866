import type { Asset } from '../../assets/asset';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import type { BalanceMap } from '../accounts/account_balances';
import { erc20ContractOf } from './erc20_asset_id';
import { readErc20Balance, readEther } from './evm_chain_reads';
import type { EvmRpc } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';

interface BalanceQuestion {
  readonly address: string;
  /** Of the tokens that are looked after. Knows what counts when `ask` has no answer. */
  readonly amountsOf: (ask: (token: Asset) => Promise<bigint | null>) => Promise<ReadonlyMap<Asset, bigint>>;
}

/** Ether first, then the tokens in their order. */
export async function readEvmBalances(
  rpc: EvmRpc,
  { address, amountsOf }: BalanceQuestion,
): Promise<BalanceMap> {
  const [wei, amounts] = await Promise.all([
    readEther(rpc, address),
    amountsOf((token) => readTokenBalance(rpc, token, address)),
  ]);
  const totals = [[nativeAsset(CoinType.ethereum), wei] as const, ...amounts];
  return new Map(
    totals.map(([asset, total]) => [asset.id, new AssetBalance({ asset, total, unlocked: total })]),
  );
}

/** Null when the contract has no answer. */
async function readTokenBalance(rpc: EvmRpc, { id }: Asset, owner: string): Promise<bigint | null> {
  const contract = erc20ContractOf(id);
  if (contract === null) {
    return null;
  }
  try {
    return await readErc20Balance(rpc, contract, owner);
  } catch (error) {
    if (error instanceof EvmRpcException && error.isByContract) {
      return null;
    }
    throw error;
  }
}
