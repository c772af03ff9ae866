/*
 * Values a deposit in tdUSD from the ZANO that it would bring, and compares that with the lower of
 * two limits. `limit` is the one source for the block and for the largest deposit, while the
 * message works out which of the two limits applies.
 */
import type { JsonObject } from '#/core/utils/json_object';
import { bound, output } from '../figure';
import { fixedText } from '../fixed_text';
import { safeShare } from './coin_swap_estimate';

/** A deposit that is paid out in ZANO. */
export class ZanoPayoutEstimate {
  static fromEstimate(answer: JsonObject): ZanoPayoutEstimate | null {
    const payout = output(answer.estimatedOutput);
    const price = output(answer.zanoPrice);
    const cap = output(answer.maxZanoPayoutTdusd);
    // An absent fee is 0, but one that can't be read gives null and voids the whole estimate.
    const fee = (answer.zanoSwapFee ?? null) === null ? 0 : bound(answer.zanoSwapFee);
    if (payout === null || price === null || cap === null || fee === null || fee >= 1) {
      return null;
    }
    // Undoes the fee: 9 ZANO at a price of 10 with a fee of 0.1 are 90 / 0.9 = 100 tdUSD. A fee of
    // 1 or more was refused above, as it would divide by zero or turn the value negative.
    return new ZanoPayoutEstimate((payout * price) / (1 - fee), cap, bound(answer.maxZanoSwapTdusd));
  }

  private constructor(
    /** What the deposit is worth. */
    readonly tdusdValue: number,
    readonly capTdusd: number,
    readonly maxSwapTdusd: number | null,
  ) {}

  get limit(): number {
    return Math.min(this.capTdusd * safeShare, this.maxSwapTdusd ?? Number.POSITIVE_INFINITY);
  }

  get isBlocked(): boolean {
    // Reaching the limit exactly already blocks.
    return this.tdusdValue >= this.limit;
  }

  get blockedMessage(): string {
    if (this.maxSwapTdusd === null || this.maxSwapTdusd >= this.capTdusd * safeShare) {
      return `ZANO payouts are capped at ${fixedText(this.capTdusd, 0)} tdUSD per deposit — try a smaller amount`;
    }
    const most = Math.floor(this.maxSwapTdusd);
    return most > 0
      ? `The bridge can pay out up to ${fixedText(most, 0)} tdUSD of ZANO per deposit right now. Try a smaller amount.`
      : 'The bridge cannot pay out ZANO right now. Try again later, or receive tdUSD instead.';
  }

  /** The most that can be deposited, if `amount` is worth `dollars`. */
  maxAmountIn(amount: bigint, dollars: number): bigint {
    // `BigInt` throws on fractions and on Infinity, so the result is truncated and `dollars` must
    // not be 0.
    return BigInt(Math.trunc(Number(amount) * (this.limit / dollars)));
  }
}
