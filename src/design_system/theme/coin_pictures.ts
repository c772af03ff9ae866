import { logoAssetOf } from '#/core/assets/asset_logo';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';

/** The address of a coin's logo, or of the app's icon where there is no coin. */
export function coinLogo(coin: CoinType | null): string {
  return (coin && logoAssetOf(nativeAsset(coin))) ?? '/icons/app_icon.svg';
}

/** "bitcoinCash" → "/backgrounds/bitcoin_cash.svg" */
export function coinBackground({ name }: CoinType): string {
  return `/backgrounds/${name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)}.svg`;
}
