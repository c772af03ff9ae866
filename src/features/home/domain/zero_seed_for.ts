import { AssetBalance } from '#/core/assets/asset_balance';
import { initialAssetsFor } from '#/core/assets/receivable_assets';
import type { CoinType } from '#/core/coins/coin_type';

/** What a wallet shows that has never told its balances. */
export function zeroSeedFor(coin: CoinType): ReadonlyMap<string, AssetBalance> {
  return new Map(
    initialAssetsFor(coin).map((asset) => [asset.id, new AssetBalance({ asset, total: 0n, unlocked: 0n })]),
  );
}
