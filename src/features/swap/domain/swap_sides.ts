import type { SwapAsset } from '#/core/swaps/swap_asset';

/** What is sent and what is received. Amounts of a swap are in the atomic units of their side. */
export interface SwapSides {
  readonly from: SwapAsset;
  readonly to: SwapAsset;
}
