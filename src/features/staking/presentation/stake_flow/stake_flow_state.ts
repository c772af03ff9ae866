import type { Failure } from '#/core/error/failures';
import { AmountFormatter } from '#/core/money/amount_formatter';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { StakeValidator } from '#/core/wallet/staking_snapshot';
import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import { sessionStakingAsset } from '../../domain/session_staking_asset';

export type StakeStep = 'validator' | 'amount' | 'review' | 'done';

/** Amounts are lamports. What is null isn't known yet, or not at all. */
export class StakeFlowState extends Value<{
  readonly step: StakeStep;
  readonly validators: readonly StakeValidator[] | null;
  readonly validatorsFailed: boolean;
  readonly validator: StakeValidator | null;
  /** What the wallet can spend. */
  readonly available: bigint | null;
  /** The least that the network lets anyone stake. */
  readonly minimum: bigint | null;
  readonly amountText: string;
  /** The stake is being built. */
  readonly pricing: boolean;
  /** The stake that waits for the user's answer, or was sent. */
  readonly pending: PendingTransaction | null;
  readonly submitting: boolean;
  readonly failure: Failure | null;
  readonly epochEndsAt: Date | null;
  /** Dollars for one SOL. */
  readonly usdPrice: number | null;
}> {
  static readonly initial = new StakeFlowState({
    step: 'validator',
    validators: null,
    validatorsFailed: false,
    validator: null,
    available: null,
    minimum: null,
    amountText: '',
    pricing: false,
    pending: null,
    submitting: false,
    failure: null,
    epochEndsAt: null,
    usdPrice: null,
  });

  /** What funds the new stake account, which gives it back at its end. */
  get accountSetup(): bigint | null {
    return this.pending?.sendTerms.accountSetup ?? null;
  }

  /** Null when what was typed is nothing that can be staked. */
  get typedAmount(): bigint | null {
    try {
      const amount = AmountFormatter.parse(this.amountText, sessionStakingAsset());
      return amount > 0n ? amount : null;
    } catch (error) {
      if (error instanceof FormatException) {
        return null;
      }
      throw error;
    }
  }
}
