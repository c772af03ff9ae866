import type { WalletRecord } from '../registry/wallet_record';
import { restoreHeightEstimatorFor } from './restore_height_estimator_for';

/**
 * A decoy has the date of the wallet for which it stands, and scans only from the day on which it was made: who has seen the
 * other one before that would know by this height. So what a decoy profile gives away names an earlier one.
 */
export function heightOfDecoy(
  { coin, createdAt }: Pick<WalletRecord, 'coin' | 'createdAt'>,
  restoreHeight: number | null,
): number | null {
  const estimator = restoreHeightEstimatorFor(coin);
  return estimator && restoreHeight !== null && createdAt > 0
    ? Math.min(restoreHeight, estimator.estimate(new Date(createdAt)))
    : restoreHeight;
}
