import type { JsonObject } from '#/core/utils/json_object';
import { output } from '../figure';
import { fixedText } from '../fixed_text';

const usualFloor = 30;

/** The least that is paid out on TRON, where the bridge's fee is the same for all amounts. */
export class TronPayoutFloor {
  /** Null: the bridge gave no answer. */
  static fromEstimate(answer: JsonObject | null): TronPayoutFloor {
    const bridgeFee = output(answer?.bridgeFee);
    return new TronPayoutFloor(bridgeFee === null ? usualFloor : Math.ceil(bridgeFee * 2), bridgeFee);
  }

  private constructor(
    readonly minTdusd: number,
    /** Also in tdUSD. */
    readonly bridgeFee: number | null,
  ) {}

  get blockedMessage(): string {
    return `A Tron payout has to clear the flat bridge fee. Send at least ${fixedText(this.minTdusd, 0)} tdUSD or pay out on Ethereum instead.`;
  }

  blocks(amount: bigint, decimals: number): boolean {
    return amount < this.minAmountIn(decimals);
  }

  minAmountIn(decimals: number): bigint {
    return BigInt(this.minTdusd) * 10n ** BigInt(decimals);
  }
}
