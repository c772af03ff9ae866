import type { CoinType } from '../coins/coin_type';
import type { SwapAsset } from './swap_asset';
import { SwapRoute } from './swap_route';

/** "offboard": the open wallet pays. "onboard": somebody pays from outside, and the wallet only receives. */
export type SwapDirection = 'onboard' | 'offboard';

export const SwapDirection = {
  directionFor: (from: SwapAsset, coin: CoinType): SwapDirection =>
    SwapRoute.isWalletAsset(coin, from) ? 'offboard' : 'onboard',
} as const;
