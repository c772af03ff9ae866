import { Value } from '#/toolkit/value';
import type { DirectDepositAsset } from './direct_deposit_asset';

export class DepositAddress extends Value<{
  readonly asset: DirectDepositAsset;
  readonly address: string;
}> {}

export class DirectDepositFee extends Value<{
  readonly basePercent: number;
  /** In hundredths of a percent. */
  readonly markupBps: number;
  readonly floorUsd: number;
}> {
  static readonly usual = new DirectDepositFee({ basePercent: 0.75, markupBps: 200, floorUsd: 0.3 });
}

export const usualMinSwapUsd = 5;

/** What the partner has set up for one Zano address. */
export class DirectDepositAccount extends Value<{
  /** The partner's name for it; may be empty. */
  readonly userId: string;
  /** One for an asset at most, in the order of `DirectDepositAsset.values`. */
  readonly addresses: readonly DepositAddress[];
  readonly fee: DirectDepositFee;
  readonly minSwapUsd: number;
}> {}
