/*
 * Judges a sale of ZANO by two measures: the amount against the bridge's maximum in ZANO, and its
 * worth against `smallestSale` in tdUSD. The worth comes from the answer and not from `amountIn`,
 * so both must belong to the same request.
 */
import type { JsonObject } from '#/core/utils/json_object';
import { bound, output } from '../figure';
import { zanoText } from '../fixed_text';

/** In tdUSD: less doesn't pay for the fees. */
export const smallestSale = 15;

/** ZANO that the bridge sells, to pay out something else. */
export class ZanoSaleEstimate {
  static fromEstimate(answer: JsonObject): ZanoSaleEstimate | null {
    const estimatedOutput = output(answer.estimatedOutput);
    const tdusdCredit = output(answer.tdusdCredit);
    // Without a positive credit there is no estimate, which also keeps `minAmountIn` from dividing
    // by zero.
    return estimatedOutput === null || tdusdCredit === null
      ? null
      : new ZanoSaleEstimate(estimatedOutput, tdusdCredit, bound(answer.maxZanoSellZano));
  }

  private constructor(
    readonly estimatedOutput: number,
    /** What the ZANO is worth. */
    readonly tdusdCredit: number,
    /** 0: nothing can be sold now. */
    readonly maxSellZano: number | null,
  ) {}

  blocks(amountIn: number): boolean {
    return this.maxSellZano === 0 || this.#isTooMuch(amountIn) || this.tdusdCredit < smallestSale;
  }

  blockedMessage(amountIn: number): string {
    // Has to come before the check for too much, which a positive amount would also meet, with a
    // text that offers 0 ZANO.
    if (this.maxSellZano === 0) {
      return 'The bridge cannot sell ZANO right now. Try again later, or send tdUSD instead.';
    }
    if (this.#isTooMuch(amountIn)) {
      return `The bridge can sell up to ${zanoText(this.maxSellZano ?? 0)} ZANO per swap right now. Try a smaller amount.`;
    }
    const least = zanoText(this.minAmountIn(amountIn));
    return `Minimum ${smallestSale} tdUSD worth of ZANO (≈${least} ZANO) — the fees on this swap can be higher than a smaller amount, so it could not be paid out.`;
  }

  minAmountIn(amountIn: number): number {
    // Scales the amount by its worth: if 2 ZANO are credited as 10 tdUSD, the minimum is 2 * 15 /
    // 10 = 3 ZANO.
    return (amountIn * smallestSale) / this.tdusdCredit;
  }

  #isTooMuch(amountIn: number): boolean {
    // Null means that no maximum is known, so no amount is too much.
    return this.maxSellZano !== null && amountIn > this.maxSellZano;
  }
}
