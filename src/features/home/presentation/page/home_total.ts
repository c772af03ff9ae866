import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import type { WalletHomeState } from '../wallet_home_state';

/** What the wallet is worth in dollars, with its stakes; null while that needs prices and there are none. */
export function homeTotal(home: WalletHomeState): string | null {
  const { pricesReady, usdPrices, whitelistedAssets } = home;
  const held = [...whitelistedAssets, stakesOf(home)].filter(({ total }) => total > 0n);
  const values = held.map((balance) => usdValueOf(balance, usdPrices));
  if (!pricesReady && values.includes(null)) {
    return null;
  }
  return FiatFormatter.usd(values.reduce<number>((sum, value) => sum + (value ?? 0), 0));
}

/** What the stakes alone are worth; null without a price. */
export function stakedDollars(home: WalletHomeState): string | null {
  const value = usdValueOf(stakesOf(home), home.usdPrices);
  return value === null ? null : FiatFormatter.usd(value);
}

function stakesOf({ coin, stakedBalance }: WalletHomeState) {
  return { asset: nativeAsset(coin), total: stakedBalance ?? 0n };
}
