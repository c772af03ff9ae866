/*
 * Judges whether the bridge would take a coin deposit, and words the refusal if not. The estimate
 * is fixed when it is read, so amountIn has to be the amount it was made for. Limits in tdUSD are
 * held against the estimated output, the limit in coins against amountIn, each with the margin
 * safeShare.
 */
import type { JsonObject } from '#/core/utils/json_object';
import type { BridgeCoin } from '../bridge_coin';
import { bound, output } from '../figure';
import { coinText, dollarText } from '../fixed_text';
import { type CoinSwapEstimate, safeShare } from './coin_swap_estimate';

interface Limits {
  readonly minTdusd: number | null;
  readonly maxCoin: number | null;
  readonly maxTdusd: number | null;
}

/** A coin that is paid in for tdUSD. */
export class CoinDepositEstimate implements CoinSwapEstimate {
  /**
   * Null without an output; a missing limit only switches off its own check. For Bitcoin the stem
   * "Btc" gives "maxBtcDepositBtc".
   */
  static fromEstimate(coin: BridgeCoin, answer: JsonObject): CoinDepositEstimate | null {
    const estimatedOutput = output(answer.estimatedOutput);
    const { fieldStem: stem } = coin;
    const limits = {
      minTdusd: bound(answer[`min${stem}DepositTdusd`]),
      maxCoin: bound(answer[`max${stem}Deposit${stem}`]),
      maxTdusd: bound(answer[`max${stem}DepositTdusd`]),
    };
    return estimatedOutput === null ? null : new CoinDepositEstimate(coin, estimatedOutput, limits);
  }

  readonly estimatedOutput: number;
  readonly #coin: BridgeCoin;
  readonly #limits: Limits;

  private constructor(coin: BridgeCoin, estimatedOutput: number, limits: Limits) {
    this.#coin = coin;
    this.estimatedOutput = estimatedOutput;
    this.#limits = limits;
  }

  blocks(amountIn: number): boolean {
    const { minTdusd } = this.#limits;
    const isTooLittle = minTdusd !== null && this.estimatedOutput < minTdusd / safeShare;
    return isTooLittle || this.#isTooMuch(amountIn);
  }

  /**
   * Meant for blocked amounts: whatever isn't too much is reported as too little.
   */
  blockedMessage(amountIn: number): string {
    const { limitDecimals, symbol } = this.#coin;
    const most = this.maxAmountIn(amountIn);
    if (!this.#isTooMuch(amountIn)) {
      const least = coinText(this.minAmountIn(amountIn) ?? 0, limitDecimals, 'up');
      const dollars = dollarText(this.#limits.minTdusd ?? 0);
      return `Send at least ${least} ${symbol} — the bridge does not convert payments under ${dollars} tdUSD.`;
    }
    // Comes before the next case, which would otherwise offer a maximum of zero.
    if (most !== null && most <= 0) {
      return `The bridge cannot take ${symbol} right now. Try again later.`;
    }
    if (most !== null && amountIn > most) {
      const text = coinText(most, limitDecimals, 'down');
      return `The bridge takes up to ${text} ${symbol} per swap right now. Try a smaller amount.`;
    }
    return `${symbol} swaps are capped at ${dollarText(this.#limits.maxTdusd ?? 0)} tdUSD — try a smaller amount.`;
  }

  /**
   * Scales in proportion: if 2 coins bring 100 tdUSD and the minimum is 10, the least is 0.2 /
   * safeShare coins.
   */
  minAmountIn(amountIn: number): number | null {
    const { minTdusd } = this.#limits;
    return minTdusd ? (amountIn * minTdusd) / safeShare / this.estimatedOutput : null;
  }

  /**
   * Covers the limit in coins only; the one in tdUSD can still block a smaller amount.
   */
  maxAmountIn(_amountIn: number): number | null {
    const { maxCoin } = this.#limits;
    return maxCoin === null ? null : maxCoin * safeShare;
  }

  /**
   * A maxTdusd of 0 counts as no limit, while a maxCoin of 0 blocks every positive amount.
   */
  #isTooMuch(amountIn: number): boolean {
    const { maxTdusd } = this.#limits;
    const most = this.maxAmountIn(amountIn);
    return (most !== null && amountIn > most) || (!!maxTdusd && this.estimatedOutput >= maxTdusd * safeShare);
  }
}
