import type { DirectDepositAccount } from '#/core/direct_deposit/direct_deposit_account';
import { Value } from '#/toolkit/value';
import type { DirectDepositSwap } from '../domain/direct_deposit_profile';

export type DirectDepositPhase = 'loading' | 'disabled' | 'enabling' | 'enabled';

export class DirectDepositState extends Value<{
  readonly phase: DirectDepositPhase;
  /** Stays when direct deposit is turned off. */
  readonly account: DirectDepositAccount | null;
  /** Those that were paid out, the newest first. */
  readonly recentSwaps: readonly DirectDepositSwap[];
  /** What arrives now is converted later. */
  readonly serviceDown: boolean;
  /** Why it could not be turned on. */
  readonly errorMessage: string | null;
}> {
  static readonly initial = new DirectDepositState({
    phase: 'loading',
    account: null,
    recentSwaps: [],
    serviceDown: false,
    errorMessage: null,
  });
}
