import { chainCapabilities } from '#/config/chain_capabilities';
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { compareAssets } from '#/core/assets/compare_assets';
import { initialAssetsFor, isMoneroInDisguise, receivableAssets } from '#/core/assets/receivable_assets';
import type { CoinType } from '#/core/coins/coin_type';

interface Choice {
  readonly coin: CoinType;
  /** The one that is chosen now. */
  readonly asset: Asset;
  readonly balances: ReadonlyMap<string, AssetBalance>;
  readonly enabledAssetIds: ReadonlySet<string>;
}

/** What can be sent: all that the wallet shows, and what is chosen already. */
export function selectableAssets({ coin, asset, balances, enabledAssetIds }: Choice): readonly Asset[] {
  const shown = receivableAssets(coin, balances, enabledAssetIds);
  const listed = shown.length > 0 ? shown : initialAssetsFor(coin);
  const isListed = listed.some(({ id }) => id === asset.id);
  if (isListed || !chainCapabilities[coin.name].multiAsset || isMoneroInDisguise(asset)) {
    return listed;
  }
  return [...listed, asset].sort(compareAssets);
}
