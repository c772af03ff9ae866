import type { CoinName, CoinType } from '../coins/coin_type';
import {
  estimateMoneroRestoreHeight,
  moneroGenesisDate,
} from '../wallet/monero/estimate_monero_restore_height';
import {
  estimateZcashRestoreHeight,
  zcashEarliestCreationDate,
} from '../wallet/zcash/estimate_zcash_restore_height';

/** Tells from where on a wallet's history has to be scanned, for users who only know when they made it. */
export interface RestoreHeightEstimator {
  readonly earliestCreationDate: Date;
  readonly estimate: (createdAt: Date) => number;
}

const estimators: Partial<Record<CoinName, RestoreHeightEstimator>> = {
  monero: { earliestCreationDate: moneroGenesisDate, estimate: estimateMoneroRestoreHeight },
  zcash: { earliestCreationDate: zcashEarliestCreationDate, estimate: estimateZcashRestoreHeight },
};

/** Null for chains that aren't scanned from a height. */
export function restoreHeightEstimatorFor(coin: CoinType): RestoreHeightEstimator | null {
  return estimators[coin.name] ?? null;
}
