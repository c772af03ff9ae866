import type { CoinName, CoinType } from '../coins/coin_type';

/** How a chain prices its network fee. */
export type NetworkFeeModel =
  'userSelectedRate' | 'planPriced' | 'resourcePriced' | 'fixedNative' | 'computedAtBroadcast';

const models: Record<CoinName, NetworkFeeModel> = {
  zano: 'fixedNative',
  monero: 'planPriced',
  bitcoin: 'userSelectedRate',
  ethereum: 'userSelectedRate',
  zcash: 'planPriced',
  tron: 'resourcePriced',
  bitcoinCash: 'planPriced',
  solana: 'planPriced',
};

export function networkFeeModel(coin: CoinType): NetworkFeeModel {
  return models[coin.name];
}

/** Whether the fee is known only once the transfer is built, so that the review has to build it. */
export function stagesAtReview(model: NetworkFeeModel): boolean {
  return model !== 'fixedNative' && model !== 'computedAtBroadcast';
}
