import type { CoinType } from '#/core/coins/coin_type';
import { AppLogger } from '#/core/utils/logger';
import type { DappChain } from './frame/dapp_chain';

interface DappChainModule {
  readonly loadDapps: () => DappChain | Promise<DappChain>;
}

/** Each with its scripts, bridge and sheets; only the open wallet's are loaded. */
const chains: { readonly [Coin in CoinType['name']]?: () => Promise<DappChainModule> } = {
  ethereum: () => import('./ethereum/ethereum_dapps'),
  solana: () => import('./solana/solana_dapps'),
  tron: () => import('./tron/tron_dapps'),
  zano: () => import('./zano/zano_dapps'),
};

/** Null where web apps find no wallet. */
export async function loadDappChain(coin: CoinType): Promise<DappChain | null> {
  try {
    const module = await chains[coin.name]?.();
    return module ? await module.loadDapps() : null;
  } catch (error) {
    AppLogger.e(`Web apps of ${coin.name} find no wallet`, error);
    return null;
  }
}
