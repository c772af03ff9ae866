import type { Asset } from '#/core/assets/asset';
import { SwapDepositAmountChangedFailure } from './swap_deposit_amount_changed_failure';

interface ChangedPayout {
  readonly asset: Asset;
  readonly reviewed: bigint;
  readonly now: bigint;
}

/** For the same deposit less arrives. The user may agree to that as well. */
export class SwapPayoutChangedFailure extends SwapDepositAmountChangedFailure {
  constructor(
    asset: Asset,
    amount: bigint,
    readonly payout: ChangedPayout,
  ) {
    super(asset, amount, amount);
  }
}
