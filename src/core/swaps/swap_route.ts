import { chainCapabilities } from '#/config/chain_capabilities';
import { FeatureFlags } from '#/config/feature_flags';
import { type CoinName, CoinType } from '../coins/coin_type';
import type { SwapAsset } from './swap_asset';

/** "native": within Zano, with our swap server. "cross": by a provider. Stored swaps have these words. */
export type SwapRoute = 'native' | 'cross';

const isAnyOf =
  (network: string, ...tickers: readonly string[]) =>
  (asset: SwapAsset) =>
    asset.network.toUpperCase() === network && tickers.includes(asset.ticker.toUpperCase());

const isHeld: Record<CoinName, (asset: SwapAsset) => boolean> = {
  zano: ({ network, walletAsset }) => walletAsset && network.toUpperCase() === 'ZANO',
  monero: ({ ticker }) => ticker.toUpperCase() === 'XMR',
  bitcoin: isAnyOf('BTC', 'BTC'),
  ethereum: isAnyOf('ETH', 'ETH', 'USDT', 'USDC'),
  zcash: isAnyOf('ZEC', 'ZEC'),
  tron: isAnyOf('TRX', 'TRX', 'USDT'),
  bitcoinCash: isAnyOf('BCH', 'BCH'),
  solana: isAnyOf('SOL', 'SOL', 'USDC'),
};

export const SwapRoute = {
  /** Whether the coin's wallets hold the asset and can swap it. */
  isWalletAsset: (coin: CoinType, asset: SwapAsset): boolean => isHeld[coin.name](asset),

  routeFor(from: SwapAsset, to: SwapAsset, coin: CoinType): SwapRoute {
    const isWithinWallet = SwapRoute.isWalletAsset(coin, from) && SwapRoute.isWalletAsset(coin, to);
    return FeatureFlags.enableSwap && chainCapabilities[coin.name].nativeSwaps && isWithinWallet
      ? 'native'
      : 'cross';
  },

  /** Whose wallets hold the asset. */
  walletCoinFor: (asset: SwapAsset): CoinType | null =>
    CoinType.values.find((coin) => SwapRoute.isWalletAsset(coin, asset)) ?? null,
} as const;
