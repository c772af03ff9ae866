import { Value } from '#/toolkit/value';
import type { CoinType } from '../coins/coin_type';

/** The wallet that screens show already while it still opens. */
export class PendingSwitch extends Value<{ readonly walletId: string; readonly coin: CoinType }> {}
