import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { verifiedAssets } from '#/core/assets/verified_assets';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import type { WalletHomeState } from '../wallet_home_state';

/**
 * What the wallet is worth in dollars, with its stakes. A token that anybody can have made counts nothing without a
 * price; null while a price is missing that matters.
 */
export function homeTotal(home: WalletHomeState): string | null {
  const { coin, pricesReady, usdPrices, whitelistedAssets } = home;
  const established = new Set([nativeAsset(coin), ...verifiedAssets].map(({ id }) => id));
  let sum = 0;
  for (const balance of [...whitelistedAssets, stakesOf(home)]) {
    const value = balance.total > 0n ? usdValueOf(balance, usdPrices) : 0;
    if (value === null && (!pricesReady || established.has(balance.asset.id))) {
      return null;
    }
    sum += value ?? 0;
  }
  return FiatFormatter.usd(sum);
}

/** What the stakes alone are worth; null without a price. */
export function stakedDollars(home: WalletHomeState): string | null {
  const value = usdValueOf(stakesOf(home), home.usdPrices);
  return value === null ? null : FiatFormatter.usd(value);
}

function stakesOf({ coin, stakedBalance }: WalletHomeState) {
  return { asset: nativeAsset(coin), total: stakedBalance ?? 0n };
}
