import type { CoinName, CoinType } from '../coins/coin_type';
import { estimateMoneroRestoreHeight, moneroGenesisDate } from '../wallet/estimate_monero_restore_height';
import {
  estimateZcashRestoreHeight,
  latestZcashHeight,
  zcashEarliestCreationDate,
} from '../wallet/estimate_zcash_restore_height';

/** Tells from where on a wallet's history has to be scanned, for users who only know when they made it. */
export interface RestoreHeightEstimator {
  readonly earliestCreationDate: Date;
  readonly estimate: (createdAt: Date) => number;
  /** The highest that can be right then. */
  readonly latest: (now: Date) => number;
}

const estimators: Readonly<Record<CoinName, RestoreHeightEstimator | null>> = {
  zano: null,
  monero: {
    earliestCreationDate: moneroGenesisDate,
    estimate: estimateMoneroRestoreHeight,
    latest: estimateMoneroRestoreHeight,
  },
  bitcoin: null,
  ethereum: null,
  zcash: {
    earliestCreationDate: zcashEarliestCreationDate,
    estimate: estimateZcashRestoreHeight,
    latest: latestZcashHeight,
  },
  tron: null,
  bitcoinCash: null,
  solana: null,
};

/** Null for chains that aren't scanned from a height. */
export function restoreHeightEstimatorFor(coin: CoinType): RestoreHeightEstimator | null {
  return estimators[coin.name];
}
