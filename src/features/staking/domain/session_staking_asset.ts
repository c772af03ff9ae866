import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';

/** What the wallet of `sessionStakingWallet` stakes: no other chain has native staking. */
export function sessionStakingAsset(): Asset {
  return nativeAsset(CoinType.solana);
}
