import { chainCapabilities } from '#/config/chain_capabilities';
import type { CoinType } from '../coins/coin_type';
import type { Asset } from './asset';
import type { AssetBalance } from './asset_balance';
import { compareAssets } from './compare_assets';
import { nativeAsset } from './native_asset';
import { VerifiedAssets } from './verified_assets';

/** What a wallet can be paid in before its balances are known. */
export function initialAssetsFor(coin: CoinType): readonly [Asset, ...Asset[]] {
  const native = nativeAsset(coin);
  const { tdUsd } = VerifiedAssets;
  return tdUsd.chainCoin === coin ? [tdUsd, native] : [native];
}

/** The shown assets of a wallet: the dollar token, the chain's own coin, then the others by their tickers. */
export function receivableAssets(
  coin: CoinType,
  balances: ReadonlyMap<string, AssetBalance>,
  enabledIds: ReadonlySet<string>,
): readonly Asset[] {
  const native = nativeAsset(coin);
  if (!chainCapabilities[coin.name].multiAsset) {
    return [balances.get(native.id)?.asset ?? native];
  }
  return [...balances.values()]
    .map(({ asset }) => asset)
    .filter((asset) => !isMoneroInDisguise(asset) && (enabledIds.size === 0 || enabledIds.has(asset.id)))
    .sort(compareAssets);
}

/** No chain with tokens has Monero itself: whoever is paid in one of these gets something else. */
export function isMoneroInDisguise({ ticker, name }: Asset): boolean {
  return ticker.toUpperCase() === 'XMR' || name.toLowerCase() === 'monero';
}
