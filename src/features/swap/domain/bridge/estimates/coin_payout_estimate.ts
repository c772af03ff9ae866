/*
 * Turns one bridge answer into the limits for paying tdUSD out as a coin, and then judges amounts
 * by them. The names of the coin's fields are put together from its stem or path, so one reader
 * serves every `BridgeCoin`. `fromEstimate` reads everything once and nothing changes afterwards.
 * The checks, the messages and the range offered to callers all go through `maxAmountTdusd`, so
 * they can't disagree about the maximum.
 */
import type { JsonObject } from '#/core/utils/json_object';
import type { BridgeCoin } from '../bridge_coin';
import { bound, output } from '../figure';
import { dollarText, fixedText } from '../fixed_text';
import { type CoinSwapEstimate, safeShare } from './coin_swap_estimate';

interface Limits {
  readonly minTdusd: number | null;
  readonly maxTdusd: number | null;
  /** What buys all of the coin that the bridge has now. */
  readonly coinCapTdusd: number | null;
  /** What sets the limit: "CAP", "DISABLED", or something that the bridge lacks. */
  readonly limitedBy: string | null;
}

/** tdUSD that is paid out as a coin. */
export class CoinPayoutEstimate implements CoinSwapEstimate {
  static fromEstimate(coin: BridgeCoin, answer: JsonObject): CoinPayoutEstimate | null {
    const estimatedOutput = output(answer.estimatedOutput);
    const { fieldStem: stem } = coin;
    // A missing or blank reason becomes null, so the code below has only one form of "no reason"
    // to test.
    const limitedBy = `${answer[`max${stem}WithdrawalLimitedBy`] ?? ''}`.trim() || null;
    const limits = {
      minTdusd: bound(answer[`min${stem}WithdrawalTdusd`]),
      maxTdusd: bound(answer[`max${stem}WithdrawalTdusd`]),
      coinCapTdusd: limitedBy === null || limitedBy === 'CAP' ? null : coinCapIn(answer, coin),
      limitedBy,
    };
    return estimatedOutput === null ? null : new CoinPayoutEstimate(coin, estimatedOutput, limits);
  }

  readonly estimatedOutput: number;
  readonly #coin: BridgeCoin;
  readonly #limits: Limits;

  private constructor(coin: BridgeCoin, estimatedOutput: number, limits: Limits) {
    this.#coin = coin;
    this.estimatedOutput = estimatedOutput;
    this.#limits = limits;
  }

  get minTdusd(): number | null {
    return this.#limits.minTdusd;
  }

  get maxAmountTdusd(): number | null {
    const { coinCapTdusd, limitedBy, maxTdusd } = this.#limits;
    if (limitedBy === 'DISABLED') {
      return 0;
    }
    // Only the coin cap is reduced by `safeShare`: a cap of 1000 with a maximum of 5000 gives 970,
    // and with a maximum of 900 gives 900. An unknown maximum doesn't narrow the result.
    return coinCapTdusd === null
      ? maxTdusd
      : Math.min(coinCapTdusd * safeShare, maxTdusd ?? Number.POSITIVE_INFINITY);
  }

  isTooMuch(dollars: number): boolean {
    const most = this.maxAmountTdusd;
    return most !== null && dollars > most;
  }

  blocks(dollars: number): boolean {
    // Both ends are allowed: exactly the minimum or exactly the maximum is not blocked.
    return (this.minTdusd !== null && dollars < this.minTdusd) || this.isTooMuch(dollars);
  }

  blockedMessage(dollars: number): string {
    const { symbol } = this.#coin;
    // Presumes that `blocks` is true, so whatever is not too much must be below the minimum.
    if (!this.isTooMuch(dollars)) {
      return `Send at least ${dollarText(this.minTdusd ?? 0)} tdUSD to receive ${symbol}.`;
    }
    // Rounded down so that the text never promises more than the limit; 0.8 becomes 0 and reads as
    // nothing to pay out.
    const most = Math.floor(this.maxAmountTdusd ?? 0);
    return most > 0
      ? `The bridge can pay out up to ${fixedText(most, 0)} tdUSD of ${symbol} right now. Try a smaller amount.`
      : nothingToPayOut(this.#coin);
  }

  minAmountIn(): number | null {
    return this.minTdusd;
  }

  maxAmountIn(): number | null {
    return this.maxAmountTdusd;
  }
}

export function nothingToPayOut({ symbol }: BridgeCoin): string {
  return `The bridge cannot pay out ${symbol} right now. Try again later.`;
}

/**
 * Works back from the coin that is left to the tdUSD that would use it up. With 9.9 coins, a
 * network fee of 0.1, a price of 100 and a single fee of 0.2, that is (9.9 + 0.1) * 100 / 0.8 =
 * 1250.
 */
function coinCapIn(answer: JsonObject, { fieldStem: stem, path }: BridgeCoin): number | null {
  const most = bound(answer[`max${stem}Withdrawal${stem}`]);
  const price = bound(answer[`${path}BestAsk`]);
  const networkFee = bound(answer[`${path}NetworkFee`]);
  const kept = ['WithdrawFee', 'ExchangeFee', 'SwapFee'].reduce(
    (share, name) => share * (1 - (bound(answer[path + name]) ?? 0)),
    1,
  );
  // A missing percentage fee counts as 0, but without the network fee or the price there is no
  // cap. A price of 0 is refused too, and `kept` must be positive because it divides.
  return most !== null && price && networkFee !== null && kept > 0
    ? ((most + networkFee) * price) / kept
    : null;
}
