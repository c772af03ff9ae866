import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinName, CoinType } from '#/core/wallet/coin_type';

const backgrounds: Record<CoinName, string> = {
  zano: 'zano',
  monero: 'monero',
  bitcoin: 'bitcoin',
  ethereum: 'ethereum',
  zcash: 'zcash',
  tron: 'tron',
  bitcoinCash: 'bitcoin_cash',
  solana: 'solana',
};

/** The address of a coin's logo, or of the app's icon where there is no coin. */
export function coinLogo(coin: CoinType | null): string {
  return (coin && nativeAsset(coin).logoAsset) ?? '/icons/app_icon.svg';
}

export function coinBackground(coin: CoinType): string {
  return `/backgrounds/${backgrounds[coin.name]}.svg`;
}
