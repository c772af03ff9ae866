import type { DirectDepositAccount } from '#/core/direct_deposit/direct_deposit_account';
import { Value } from '#/toolkit/value';

/** What became of one deposit, as the partner tells it. Texts are empty when it says nothing. */
export class DirectDepositSwap extends Value<{
  readonly id: string;
  readonly status: string;
  readonly settlementTxHash: string | null;
  readonly fromAsset: string | null;
  readonly fromAmount: number | null;
  readonly toAmount: number | null;
  /** Milliseconds since 1970, as `updatedAt`. */
  readonly createdAt: number | null;
  readonly updatedAt: number | null;
}> {}

export class DirectDepositProfile extends Value<{
  readonly account: DirectDepositAccount;
  readonly swaps: readonly DirectDepositSwap[];
}> {}
