import { AppConstants } from '#/config/app_constants';
import type { CoinType } from '#/core/coins/coin_type';

/** Whether the address looks like one of the main network, so that it's worth remembering. */
export function isSaveableAddress(address: string, { name }: CoinType): boolean {
  return AppConstants.addressPatterns[name].test(address);
}
