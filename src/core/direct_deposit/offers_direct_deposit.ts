import { FeatureFlags } from '#/config/feature_flags';
import { CoinType } from '../coins/coin_type';

/** Only to Zano wallets does the partner pay out. */
export function offersDirectDeposit(coin: CoinType | null): boolean {
  return coin === CoinType.zano && FeatureFlags.directDeposit;
}
