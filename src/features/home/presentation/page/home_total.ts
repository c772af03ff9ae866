import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import type { WalletHomeState } from '../wallet_home_state';

/** What the wallet is worth in dollars, with its stakes; null while that needs prices and there are none. */
export function homeTotal(home: WalletHomeState): string | null {
  const { coin, pricesReady, stakedBalance, usdPrices, whitelistedAssets } = home;
  const total = stakedBalance ?? 0n;
  const stakes = new AssetBalance({ asset: nativeAsset(coin), total, unlocked: total });
  const held = [...whitelistedAssets, stakes].filter(({ total }) => total > 0n);
  const values = held.map((balance) => usdValueOf(balance, usdPrices));
  if (!pricesReady && values.includes(null)) {
    return null;
  }
  return FiatFormatter.usd(values.reduce<number>((sum, value) => sum + (value ?? 0), 0));
}
