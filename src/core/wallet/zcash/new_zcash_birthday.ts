import { AppLogger } from '../../utils/logger';
import { latestZcashHeight, zcashStartWithoutTip } from '../estimate_zcash_restore_height';
import { saplingActivationHeight } from './zcash_sync_rules';

const marginBlocks = 100;
const tipLimitMs = 6_000;

/** About six days. The estimate lies three days back, and blocks don't come quite evenly. */
const farAboveEstimate = 7_000;

/** Where a new wallet begins to scan. A server can't make it miss payments by naming a tip that doesn't exist yet. */
export async function newZcashBirthday(
  now: Date,
  chainTip: (timeoutMs: number) => Promise<number>,
): Promise<number> {
  try {
    const birthday = Math.max((await chainTip(tipLimitMs)) - marginBlocks, saplingActivationHeight);
    if (birthday <= latestZcashHeight(now) + farAboveEstimate) {
      return birthday;
    }
    AppLogger.w(`Zcash: the server names block ${birthday + marginBlocks}, far above today's; estimating`);
  } catch (error) {
    AppLogger.w(`Zcash: tip unavailable for the new wallet birthday, estimating from the date: ${error}`);
  }
  return zcashStartWithoutTip(now);
}
