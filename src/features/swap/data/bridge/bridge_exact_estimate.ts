/*
 * Turns a request for an exact payout into the bridge's question, and the bridge's answer into
 * checked terms. `exactQuestion` builds what is sent; `BridgeExactEstimate.parse` compares the
 * answer with the same request and throws a `ServerException` on a mismatch, so an instance exists
 * only after these checks. Payouts on Zano also need matching minimums, and those in ZANO a signed
 * quote that has not run out. Amounts stay text until the caller names the decimals.
 */
import { bridgeAffiliate } from '#/config/deployment';
import { ServerException } from '#/core/error/exceptions';
import type { JsonObject } from '#/core/utils/json_object';
import { swapAmountToAtomic } from '../../domain/amounts/swap_amount';
import { atomicCeil, decimalText, isPlainDecimal, sameDecimalAmount } from './bridge_amounts';
import type { WireAffiliate, WireExactEstimateQuestion } from './bridge_wire';

/** Goes with everything for which the bridge pays the one who sent the user. */
export const affiliate: WireAffiliate = {
  affiliateAddress: bridgeAffiliate.id,
  affiliateFee: bridgeAffiliate.fee,
};

/** Asks what has to be paid so that exactly `outputAmount` arrives. */
export interface BridgeExactRequest {
  /**
   * A plain decimal in whole units, such as "12.5". Other forms make `parse` refuse the answer.
   */
  readonly outputAmount: string;
  readonly inputAsset: string;
  readonly inputNetwork: string;
  readonly outputNetwork: string;
  /** Null: the network's dollars. */
  readonly outputAsset: string | null;
}

interface ExactTerms {
  /** In whole units of the asset that is paid. */
  readonly inputAmount: string;
  readonly bridgeFee: string | null;
  /** For payouts on Zano: the least that the deposit's own swap may bring, with 6 and with 18 decimals. */
  readonly minUsdcOut: bigint | null;
  readonly minDaiOut: bigint | null;
  /** For payouts in ZANO: signed by the bridge, with its end in milliseconds since the epoch. */
  readonly exactQuote: string | null;
  readonly exactQuoteExpiresAt: number | null;
}

/** USDC has 6 decimals, and DAI has 18. */
export const daiPerUsdcUnit = 10n ** 12n;
/**
 * Matches "0" as well as "0.00", which would otherwise pass as a price.
 */
const zero = /^0+(?:\.0+)?$/;
const positiveInteger = /^[1-9]\d*$/;
/**
 * Two parts in the base64url alphabet with a dot between. This checks the form alone, not the
 * signature.
 */
const signedQuote = /^[A-Za-z0-9_-]+\.[A-Za-z0-9_-]+$/;
const longestQuote = 512;

/** The bridge's answer, which fits the request in every field. */
export class BridgeExactEstimate {
  /**
   * `now` is in milliseconds since the epoch, like the end of the quote. Pass the same request
   * from which the question was made, or a good answer is refused.
   */
  static parse(answer: JsonObject, request: BridgeExactRequest, now: number): BridgeExactEstimate {
    const isOnZano = request.outputNetwork === 'ZANO';
    // A request without an asset means the network's dollars, but the answer has to name them:
    // "TDUSD" on ZANO, "USDT" elsewhere.
    const answerAsset = request.outputAsset ?? (isOnZano ? 'TDUSD' : 'USDT');
    const inputAmount = decimalText(answer.inputAmount);
    const bridgeFee = decimalText(answer.bridgeFee);
    // Words are compared without regard to case, and amounts by value, so "12.5" fits "12.50".
    const isMeant =
      answer.exactOutput === true &&
      isSameWord(answer.inputAsset, request.inputAsset) &&
      isSameWord(answer.inputNetwork, request.inputNetwork) &&
      isSameWord(answer.outputAsset, answerAsset) &&
      isSameWord(answer.outputNetwork, request.outputNetwork) &&
      sameDecimalAmount(answer.estimatedOutput, request.outputAmount);
    if (!isMeant || !isPlainDecimal(inputAmount) || zero.test(inputAmount)) {
      throw quoteDoesNotMatch();
    }
    // An unreadable fee becomes null and doesn't stop the quote, whereas an unreadable or zero
    // input amount has already thrown above.
    return new BridgeExactEstimate({
      inputAmount,
      bridgeFee: isPlainDecimal(bridgeFee) ? bridgeFee : null,
      ...(isOnZano ? minimumsIn(answer) : { minUsdcOut: null, minDaiOut: null }),
      ...(isOnZano && answerAsset === 'ZANO'
        ? signedQuoteIn(answer, now)
        : { exactQuote: null, exactQuoteExpiresAt: null }),
    });
  }

  readonly minUsdcOut: bigint | null;
  readonly minDaiOut: bigint | null;
  readonly exactQuote: string | null;
  readonly exactQuoteExpiresAt: number | null;
  readonly #inputAmount: string;
  readonly #bridgeFee: string | null;

  private constructor(terms: ExactTerms) {
    this.minUsdcOut = terms.minUsdcOut;
    this.minDaiOut = terms.minDaiOut;
    this.exactQuote = terms.exactQuote;
    this.exactQuoteExpiresAt = terms.exactQuoteExpiresAt;
    this.#inputAmount = terms.inputAmount;
    this.#bridgeFee = terms.bridgeFee;
  }

  /** What has to be paid, rounded up. */
  inputAtomic(decimals: number): bigint {
    // With 6 decimals, "1.0000001" gives 1000001 and not 1000000, which would pay too little for
    // the exact payout.
    return atomicCeil(this.#inputAmount, decimals, 'inputAmount');
  }

  bridgeFeeAtomic(decimals: number): bigint {
    // Counts as 0 when the answer had no readable fee, so 0 doesn't prove that the bridge takes
    // none.
    return this.#bridgeFee === null ? 0n : swapAmountToAtomic(this.#bridgeFee, decimals, 'bridgeFee');
  }
}

/**
 * `outputAmount` goes out as a JSON number, although the request holds it as text. The asset is
 * left out when null, for which `parse` then expects the network's dollars.
 */
export function exactQuestion({
  outputAmount,
  outputAsset,
  ...pair
}: BridgeExactRequest): WireExactEstimateQuestion {
  return {
    outputAmount: Number(outputAmount),
    ...pair,
    ...(outputAsset !== null && { outputAsset }),
    ...affiliate,
  };
}

export function quoteDoesNotMatch(): ServerException {
  return new ServerException('The exact-amount quote does not match this swap. Try again.');
}

/**
 * A field without text gives undefined here, which equals no asked word.
 */
function isSameWord(answered: unknown, asked: string): boolean {
  return decimalText(answered)?.toUpperCase() === asked.toUpperCase();
}

/**
 * Both minimums have to be there and name the same value: 5000000 with 6 decimals needs
 * 5000000000000000000 with 18. A missing one becomes an empty text, which fails the pattern before
 * `BigInt` sees it.
 */
function minimumsIn(answer: JsonObject): Pick<ExactTerms, 'minUsdcOut' | 'minDaiOut'> {
  const usdc = decimalText(answer.minUsdcOut) ?? '';
  const dai = decimalText(answer.minDaiOut) ?? '';
  if (
    !positiveInteger.test(usdc) ||
    !positiveInteger.test(dai) ||
    BigInt(dai) !== BigInt(usdc) * daiPerUsdcUnit
  ) {
    throw quoteDoesNotMatch();
  }
  return { minUsdcOut: BigInt(usdc), minDaiOut: BigInt(dai) };
}

function signedQuoteIn(
  { exactQuote, exactQuoteExpiresAt: end }: JsonObject,
  now: number,
): Pick<ExactTerms, 'exactQuote' | 'exactQuoteExpiresAt'> {
  const isSigned =
    typeof exactQuote === 'string' && exactQuote.length <= longestQuote && signedQuote.test(exactQuote);
  if (!isSigned || typeof end !== 'number' || !Number.isFinite(end)) {
    throw new ServerException('The exact ZANO quote is missing. Try again.');
  }
  // Cut to whole milliseconds before the comparison, so an end of 1000.9 has expired at 1000.
  const exactQuoteExpiresAt = Math.trunc(end);
  if (exactQuoteExpiresAt <= now) {
    throw new ServerException('The exact ZANO quote has expired. Try again.');
  }
  return { exactQuote, exactQuoteExpiresAt };
}
