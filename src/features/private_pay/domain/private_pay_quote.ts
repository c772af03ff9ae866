import { Failure } from '#/core/error/failures';
import { Value } from '#/toolkit/value';

export class PrivatePayQuote extends Value<{
  /** What arrives, in atomic units of the payout's asset: what was asked for. */
  readonly amount: bigint;
  /** In tdUSD. */
  readonly cost: bigint;
  /** Until the payee is paid. */
  readonly etaMinutes: number | null;
}> {}

export type PrivatePayQuoteRefusal = 'belowMinimum' | 'aboveMaximum' | 'unavailable';

/** Why the bridge names no price. `PrivatePayTexts` has the words for people. */
export class PrivatePayQuoteFailure extends Failure {
  constructor(
    message: string,
    readonly refusal: PrivatePayQuoteRefusal = 'unavailable',
    /** The limit that was missed, in tdUSD. */
    readonly bound: bigint | null = null,
    /** The bridge's own words, which can have any length. */
    readonly detail: string | null = null,
  ) {
    super(message);
  }
}
