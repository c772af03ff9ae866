import { sl } from '#/toolkit/locator';
import type { CoinName, CoinType } from '../../coins/coin_type';
import type { LifecycleWallet, WalletLocation } from '../../wallet/lifecycle_wallet';

export interface BuildOptions {
  /** The wallet never gets a node, where the chain allows that. Default: false. */
  readonly offline?: boolean;
}

export type WalletBuilder = (location: WalletLocation, options: BuildOptions) => LifecycleWallet;

interface Chain {
  /** Registers what all wallets of the chain share. */
  readonly register?: () => void;
  readonly buildWallet: WalletBuilder;
  /** For a chain whose wallets need an engine: starts its process and opens nothing. */
  readonly warmUp?: () => void;
}

/** Each chain's code is loaded when its first wallet is built. */
const chains: Record<CoinName, () => Promise<Chain>> = {
  zano: () => import('./build_zano_wallet'),
  monero: () => import('./build_monero_wallet'),
  bitcoin: () => import('./build_bitcoin_wallet'),
  ethereum: () => import('./build_ethereum_wallet'),
  zcash: () => import('./build_zcash_wallet'),
  tron: () => import('./build_tron_wallet'),
  bitcoinCash: () => import('./build_bitcoin_cash_wallet'),
  solana: () => import('./build_solana_wallet'),
};

/** Makes the wallet object for a file, at the coin's active node. Opens, connects and writes nothing. */
export async function buildFfiWallet(
  location: WalletLocation,
  options: BuildOptions = {},
): Promise<LifecycleWallet> {
  const { buildWallet } = await loadChain(location.coin);
  return buildWallet(location, options);
}

/** Gets ready for a wallet of this coin, which is probably opened next. */
export async function warmUpChain(coin: CoinType, isWanted: () => boolean): Promise<void> {
  const chain = await loadChain(coin);
  if (isWanted()) {
    chain.warmUp?.();
  }
}

async function loadChain(coin: CoinType): Promise<Chain> {
  const chain = await chains[coin.name]();
  if (chain.register) {
    sl.registerOnce(chain.register);
  }
  return chain;
}
