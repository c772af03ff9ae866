import type { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { type CoinName, CoinType } from '../coins/coin_type';

/** With 0 a transfer counts as final at once. */
const thresholds: Record<CoinName, number> = {
  zano: 10,
  monero: 10,
  bitcoin: 6,
  ethereum: 12,
  zcash: 10,
  tron: 19,
  bitcoinCash: 0,
  solana: 1,
};

/** The confirmations from which on a transfer of the asset is final. */
export function confirmationThresholdFor(asset: Asset): number {
  // Records of native coins may lack their chain.
  const coin = CoinType.values.find((candidate) => nativeAsset(candidate).id === asset.id);
  return thresholds[(coin ?? asset.chainCoin ?? CoinType.zano).name];
}
