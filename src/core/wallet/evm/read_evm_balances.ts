import type { Asset } from '../../assets/asset';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { AppLogger } from '../../utils/logger';
import { decodeAbiUint } from './abi_answers';
import type { BalanceMap } from './account_balances';
import { erc20ContractOf } from './erc20_asset_id';
import { erc20BalanceOfCallData } from './erc20_call_data';
import type { EvmRpc } from './evm_rpc_client';
import { hexToBigInt } from './hex_quantity';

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
    rpc.call('eth_getBalance', [address, 'latest']).then(hexToBigInt),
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
  const to = erc20ContractOf(id);
  if (to === null) {
    return null;
  }
  try {
    const answer = await rpc.call('eth_call', [{ to, data: erc20BalanceOfCallData(owner) }, 'latest']);
    return typeof answer === 'string' ? decodeAbiUint(answer) : null;
  } catch (error) {
    AppLogger.d(`Ethereum: balanceOf(${ticker}) failed: ${error}`);
    return null;
  }
}
