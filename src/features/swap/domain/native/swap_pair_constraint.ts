/*
 * Decides which two assets can face each other in a swap for a wallet of one coin: they have to
 * differ, and at least one of them has to be the wallet's own. `snap` runs its candidates through
 * the same `allows` that answers for a single asset.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapRoute } from '#/core/swaps/swap_route';

/** What may stand on the other side of a chosen asset. */
export class SwapPairConstraint {
  readonly #chosen: SwapAsset;
  readonly #coin: CoinType;

  private constructor(chosen: SwapAsset, coin: CoinType) {
    this.#chosen = chosen;
    this.#coin = coin;
  }

  static forOpposite(chosen: SwapAsset, coin: CoinType): SwapPairConstraint {
    return new SwapPairConstraint(chosen, coin);
  }

  /** The candidate, or what comes nearest to it and may stand there. */
  static snap(candidate: SwapAsset, opposite: SwapAsset, coin: CoinType): SwapAsset {
    const constraint = SwapPairConstraint.forOpposite(opposite, coin);
    const usual = CuratedSwapAssets.defaultFor(coin);
    // The default is tried before the curated list, and is also returned when `allows` refuses
    // everything.
    return [candidate, usual, ...CuratedSwapAssets.all].find((asset) => constraint.allows(asset)) ?? usual;
  }

  allows(asset: SwapAsset): boolean {
    const isHeld = (side: SwapAsset) => SwapRoute.isWalletAsset(this.#coin, side);
    if (asset.key === this.#chosen.key) {
      return false;
    }
    if (isBoundToZano(this.#chosen)) {
      return isHeld(asset);
    }
    // Mirrors the branch above: if the candidate is the one bound to Zano, the chosen asset has to
    // be held.
    return isHeld(this.#chosen) || (isHeld(asset) && !isBoundToZano(asset));
  }
}

function isBoundToZano({ crossChain, walletAsset }: SwapAsset): boolean {
  return walletAsset && !crossChain;
}
