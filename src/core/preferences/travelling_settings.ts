import { CoinType } from '../coins/coin_type';
import type { Setting } from './setting';
import { settings } from './settings';

/** All that a backup carries of the settings, those of a coin once for each. */
export function travellingSettings(): readonly Setting<boolean | string>[] {
  return Object.values(settings).flatMap((setting): readonly Setting<boolean | string>[] => {
    if (setting.owner === 'wallet' || !setting.travels) {
      return [];
    }
    return setting.owner === 'coin' ? CoinType.values.map((coin) => setting.of(coin)) : [setting];
  });
}
