/*
 * Finds the `Asset` for one side of a swap: a built-in one by its key, or else one made from the
 * side's own fields.
 */
import { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { CoinType } from '../coins/coin_type';
import type { SwapAsset } from './swap_asset';

const { tdUsd, usdcOnEthereum, usdcOnSolana, usdtOnEthereum, usdtOnTron } = VerifiedAssets;

const builtIn: ReadonlyMap<string, Asset> = new Map([
  ...CoinType.values.map((coin) => [`${coin.ticker}:${coin.ticker}`, nativeAsset(coin)] as const),
  ['TDUSD:ZANO', tdUsd],
  ['USDT:ETH', usdtOnEthereum],
  ['USDC:ETH', usdcOnEthereum],
  ['USDT:TRX', usdtOnTron],
  ['USDC:SOL', usdcOnSolana],
]);

/** The asset by which amounts of a swap's side are written, and by which our wallets know it. */
export function swapFormattingAsset({
  assetId,
  decimals,
  displayTicker: ticker,
  key,
  name,
}: SwapAsset): Asset {
  // USDT:BSC isn't in the map, so its key becomes the id, without a chain. Curated stablecoins
  // with an asset id on other chains are in the map, so they never reach the `zano` fallback.
  return (
    builtIn.get(key) ??
    new Asset({ id: assetId || key, ticker, name, decimals, chain: assetId ? 'zano' : null })
  );
}
