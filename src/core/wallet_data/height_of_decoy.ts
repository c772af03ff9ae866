import { AppConstants } from '#/config/app_constants';
import type { WalletRecord } from '../registry/wallet_record';
import { restoreHeightEstimatorFor } from './restore_height_estimator_for';

/**
 * A decoy has the date of the wallet for which it stands, and scans only from the day on which it was made: who has seen the
 * other one before that would know by this height. So what a decoy profile gives away names an earlier one. A wallet that
 * somebody has made there is as old as its id, and names its own height, as it does on every phone.
 */
export function heightOfDecoy(
  { coin, createdAt, id }: Pick<WalletRecord, 'coin' | 'createdAt' | 'id'>,
  restoreHeight: number | null,
): number | null {
  const estimator = restoreHeightEstimatorFor(coin);
  const isStandIn = createdAt > 0 && id !== AppConstants.walletIdFor(coin, createdAt);
  return estimator && restoreHeight !== null && isStandIn
    ? Math.min(restoreHeight, estimator.estimate(new Date(createdAt)))
    : restoreHeight;
}
