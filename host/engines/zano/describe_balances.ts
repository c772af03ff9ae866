/*
 * Adds up coins by asset, in the order in which the assets first appear. No coins give an empty
 * list.
 */
import type { OwnedCoin } from './coins_of';
import { describeAsset } from './practice_assets';

export function describeBalances(coins: readonly OwnedCoin[]) {
  return [...new Set(coins.map(({ assetId }) => assetId))].map((id) => {
    const ofAsset = coins.filter(({ assetId }) => assetId === id);
    return {
      asset_info: describeAsset(id),
      total: sumOf(ofAsset),
      unlocked: sumOf(ofAsset.filter(({ isUnlocked }) => isUnlocked)),
    };
  });
}

function sumOf(coins: readonly OwnedCoin[]): bigint {
  // Starting from 0n gives zero when no coin is unlocked.
  return coins.reduce((sum, { amount }) => sum + amount, 0n);
}
