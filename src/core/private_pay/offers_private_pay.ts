import { FeatureFlags } from '#/config/feature_flags';
import { CoinType } from '../coins/coin_type';

/** Only Zano wallets hold tdUSD, with which it pays. */
export function offersPrivatePay(coin: CoinType | null): boolean {
  return coin === CoinType.zano && FeatureFlags.enableSwap;
}
