import type { Asset } from '../../assets/asset';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { AppLogger } from '../../utils/logger';
import type { BalanceMap } from '../accounts/account_balances';
import { erc20ContractOf } from './erc20_asset_id';
import { readErc20Balance, readEther } from './evm_chain_reads';
import type { EvmRpc } from './evm_rpc_client';

interface BalanceQuestion {
  readonly address: string;
  readonly tokens: readonly Asset[];
  /** Stands for a token whose contract gives no answer. */
  readonly known: BalanceMap | null;
}

/** Ether first, then the tokens in their order. */
export async function readEvmBalances(
  rpc: EvmRpc,
  { address, known, tokens }: BalanceQuestion,
): Promise<BalanceMap> {
  const ether = nativeAsset(CoinType.ethereum);
  const [wei, ...amounts] = await Promise.all([
    readEther(rpc, address),
    ...tokens.map(async (token) => {
      return (await readTokenBalance(rpc, token, address)) ?? known?.get(token.id)?.total ?? 0n;
    }),
  ]);
  const balances = [ether, ...tokens].map((asset, at) => {
    const total = at === 0 ? wei : (amounts[at - 1] ?? 0n);
    return new AssetBalance({ asset, total, unlocked: total });
  });
  return new Map(balances.map((balance) => [balance.asset.id, balance]));
}

async function readTokenBalance(rpc: EvmRpc, { id, ticker }: Asset, owner: string): Promise<bigint | null> {
  const contract = erc20ContractOf(id);
  if (contract === null) {
    return null;
  }
  try {
    return await readErc20Balance(rpc, contract, owner);
  } catch (error) {
    AppLogger.d(`Ethereum: balanceOf(${ticker}) failed: ${error}`);
    return null;
  }
}
