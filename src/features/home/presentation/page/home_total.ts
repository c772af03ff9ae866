import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import type { WalletHomeState } from '../wallet_home_state';

/** What the wallet is worth in dollars, with its stakes; null while there are no prices. */
export function homeTotal(home: WalletHomeState): string | null {
  const { coin, pricesReady, stakedBalance, usdPrices, whitelistedAssets } = home;
  if (!pricesReady) {
    return null;
  }
  const total = stakedBalance ?? 0n;
  const stakes = new AssetBalance({ asset: nativeAsset(coin), total, unlocked: total });
  const values = [...whitelistedAssets, stakes].map((balance) => usdValueOf(balance, usdPrices) ?? 0);
  return FiatFormatter.usd(values.reduce((sum, value) => sum + value, 0));
}
