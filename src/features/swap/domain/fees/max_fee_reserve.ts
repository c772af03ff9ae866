import { AppLogger } from '#/core/utils/logger';
import { liveMaxFeeReserve, type WholeBalance } from './live_max_fee_reserve';

/** The same with the usual fees, when the network's own can't be had. */
export function maxFeeReserve(whole: WholeBalance): Promise<bigint> {
  return liveMaxFeeReserve(whole).catch((error) => {
    AppLogger.w(`${whole.logTag ?? 'Swap'}: no live fees for the maximum: ${error}`);
    return liveMaxFeeReserve({ ...whole, ratePriced: null });
  });
}
