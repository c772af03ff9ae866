import type { CoinType } from '../coins/coin_type';
import { restoreHeightEstimatorFor } from './restore_height_estimator_for';

/** How far a chain may be ahead of its table of dates, as for the scan start of a new wallet. */
const marginMs = 14 * 86_400_000;

/** A wallet that is scanned from such a height finds nothing and still says that it is synced. */
export function isBeyondChain(coin: CoinType, height: number, now: Date): boolean {
  const estimator = restoreHeightEstimatorFor(coin);
  return estimator !== null && height > estimator.latest(new Date(now.getTime() + marginMs));
}
