/*
 * Works out both directions of a swap: what a given input brings, and what input a wanted output
 * needs. A question is first turned into a pair of known assets, and the presence of an output
 * amount then decides the direction. Exact prices for payouts in ZANO are also remembered under a
 * quote, so that a later deposit can claim them for as long as they last.
 */
import { randomBytes } from 'node:crypto';
import type {
  WireExactEstimateQuestion,
  WireFeeEstimateQuestion,
} from '#/features/swap/data/bridge/bridge_wire';
import type { TradedPair } from '../swap_prices';
import { SwapRefusal } from '../swap_request';
import type { WireExactEstimate } from './bridge_answers';
import { bridgeAsset } from './bridge_assets';
import { amountOf, type BridgePrices, textOf } from './bridge_prices';

const exactPriceLifeMs = 10 * 60_000;
/** The bridge takes so much of an exact deposit at most, in basis points of it. */
const exactFeeBps = 60n;

export interface ExactPrice {
  readonly amount: bigint;
  readonly amountTo: bigint;
  /** Milliseconds since 1970. */
  readonly expiresAt: number;
}

/** Tells what an amount brings, and what an output costs. */
export class BridgeEstimates {
  readonly #prices: BridgePrices;
  /** What it has signed. */
  readonly #quotes = new Map<string, ExactPrice>();

  constructor(prices: BridgePrices) {
    this.#prices = prices;
  }

  answer(question: WireFeeEstimateQuestion | WireExactEstimateQuestion): object {
    const { inputAsset, inputNetwork, outputNetwork } = question;
    // The output asset may be left out: tdUSD is then meant on Zano, and USDT elsewhere.
    const usual = outputNetwork === 'ZANO' ? 'TDUSD' : 'USDT';
    const outputAsset = question.outputAsset ?? usual;
    const from = bridgeAsset(inputAsset, inputNetwork);
    const to = bridgeAsset(outputAsset, outputNetwork);
    if (!from || !to || from === to) {
      return new SwapRefusal(
        `${inputAsset} on ${inputNetwork} can't become ${outputAsset} on ${outputNetwork}`,
      );
    }
    // Which kind of question it is shows in this field alone.
    if ('outputAmount' in question) {
      const answer = this.#exact(amountOf(question.outputAmount, to), { from, to });
      return answer instanceof SwapRefusal
        ? answer
        : { ...answer, inputAsset, inputNetwork, outputAsset, outputNetwork };
    }
    const amount = amountOf(question.amount, from);
    return this.#prices.estimate(amount, { from, to }, question.affiliateAddress !== undefined);
  }

  /** Refuses what is beyond the limits, with a code for machines. */
  priceFor(amountTo: bigint, pair: TradedPair): ExactPrice | SwapRefusal {
    const { leastExact, mostExact } = this.#prices.limits;
    // Limits are compared in dollars, whatever the asset. Both bounds are still allowed. An
    // unreadable amount counts as 0 and so falls below the usual least of 1.
    const dollars = Number(this.#prices.inUsdc(amountTo, pair.to)) / 1e6;
    if (dollars < leastExact) {
      return new SwapRefusal(`The least that can be paid out is ${leastExact} tdUSD (MIN_AMOUNT)`);
    }
    if (dollars > mostExact) {
      return new SwapRefusal(`The most that can be paid out is ${mostExact} tdUSD (MAX_AMOUNT)`);
    }
    const expiresAt = Date.now() + exactPriceLifeMs;
    return { amount: this.#prices.input(amountTo, pair), amountTo, expiresAt };
  }

  /** Null: not signed here, or too old. */
  signedPrice(quote: unknown): ExactPrice | null {
    // Any value can be asked for, as it is turned into a text first. A price is refused from the
    // very millisecond in which it expires.
    const price = this.#quotes.get(String(quote));
    return price && price.expiresAt > Date.now() ? price : null;
  }

  #exact(amountTo: bigint, pair: TradedPair) {
    const { from, to } = pair;
    const price = this.priceFor(amountTo, pair);
    if (price instanceof SwapRefusal) {
      return price;
    }
    // The fee is told as 0.6 % of the input, rounded down: of 25.1508 tdUSD that is 0.1509.
    const answer: Omit<WireExactEstimate, 'inputAsset' | 'inputNetwork' | 'outputAsset' | 'outputNetwork'> = {
      exactOutput: true,
      inputAmount: textOf(price.amount, from),
      estimatedOutput: textOf(amountTo, to),
      bridgeFee: textOf((price.amount * exactFeeBps) / 10_000n, from),
    };
    if (to.network !== 'ZANO') {
      return answer;
    }
    // USDC counts in full. Other inputs may lose 1 % when they are changed: ether worth 400 USDC
    // needs to bring 396. DAI has 18 places instead of 6, hence the factor.
    const isAtPar = from.key === 'USDC:ETH';
    const usdc = isAtPar ? price.amount : (this.#prices.inUsdc(price.amount, from) * 99n) / 100n;
    const minimums = { minUsdcOut: `${usdc}`, minDaiOut: `${usdc * 10n ** 12n}` };
    if (to.ticker !== 'ZANO') {
      return { ...answer, ...minimums };
    }
    // Random text that carries no price itself; it is the key under which the price is kept.
    const exactQuote = `${randomBytes(24).toString('base64url')}.${randomBytes(32).toString('base64url')}`;
    this.#quotes.set(exactQuote, price);
    return { ...answer, ...minimums, exactQuote, exactQuoteExpiresAt: price.expiresAt };
  }
}
