/*
 * Prices a swap for an amount to send or an amount to receive. Both ways first find the kind of
 * swap and what rules it out, then rely on the floating quotes for fees and limits. A fixed rate
 * needs the bridge's exact price, which answers what a given output costs. A receive quote
 * therefore asks once, while a send quote tries outputs until one fits the budget. A refusal comes
 * back as a row, not as an exception, so that it can be shown.
 */
import { CoinType } from '#/core/coins/coin_type';
import { swapAmountToAtomic } from '../../../domain/amounts/swap_amount';
import type { BridgeDepositAvailability } from '../../../domain/bridge/bridge_deposit_availability';
import { BridgeDepositRoute } from '../../../domain/bridge/bridge_deposit_route';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { QuotesOrder, ReceiveQuotesOrder } from '../../../domain/provider_swap_repository';
import type { ProviderQuote } from '../../../domain/quotes/provider_quote';
import type { SwapSides } from '../../../domain/swap_sides';
import { exactAmountText, wholeUnits } from '../bridge_amounts';
import { exactPlaces } from '../bridge_deposit_checks';
import { BridgeExactEstimate, exactQuestion } from '../bridge_exact_estimate';
import { isBridgeRefusal } from '../bridge_server_exception';
import type { BridgeReads } from './bridge_reads';
import { offerRow, rawRefusalRow, refusalRow, wrongWalletText } from './bridge_rows';
import { type BridgeSwap, bridgeSwapOf } from './bridge_swap';
import { fitExactOutput } from './fit_exact_output';
import type { FloatingQuotes } from './floating_quotes';

/** Whose wallet has to be open. */
export type CoinAvailability = (coin: CoinType) => BridgeDepositAvailability;

type Rows = readonly ProviderQuote[];

/**
 * One hundred percent, in the unit of the buffer that `bufferOf` returns.
 */
const basisPoints = 10_000n;
/** The bridge takes no finer outputs. */
export const finestPlaces = 8;
/**
 * Matches texts such as "exact output is not supported for this pair", in capitals or not.
 */
const noExactOutput =
  /\b(?:exact output|outputAmount)\b.*\b(?:only available|not available|not supported|unsupported)\b/i;
/** In a long text the pattern would search for seconds. */
const longestRead = 1_000;

/** The bridge's quotes. It has exact prices only for what arrives, so that those for an amount to send are searched for. */
export class BridgeQuotes {
  readonly #reads: BridgeReads;
  readonly #floating: FloatingQuotes;
  readonly #isAvailable: CoinAvailability;

  constructor(reads: BridgeReads, floating: FloatingQuotes, isAvailable: CoinAvailability) {
    this.#reads = reads;
    this.#floating = floating;
    this.#isAvailable = isAvailable;
  }

  /**
   * Any rate type but 'float' counts as fixed. A refusal is returned even for an amount of zero,
   * which otherwise gives no rows.
   */
  async getQuotes({ amount, from, rateType, to }: QuotesOrder): Promise<Rows> {
    const isFixed = rateType.toLowerCase() !== 'float';
    const swap = await bridgeSwapOf(this.#reads, { from, to });
    const refusal = swap && this.#refusalOf(swap, from, isFixed);
    if (!swap || refusal || amount <= 0n) {
      return refusal ? [refusal] : [];
    }
    const rows = await this.#floating.quote(swap, { amount, from, to });
    return isFixed ? this.#fixed(swap, { amount, from, to }, rows) : rows;
  }

  /**
   * Serves fixed rates alone: for 'float' the swap stays null and the result is empty.
   */
  async getReceiveQuotes({ amountTo, from, rateType, to }: ReceiveQuotesOrder): Promise<Rows> {
    const swap = rateType.toLowerCase() === 'float' ? null : await bridgeSwapOf(this.#reads, { from, to });
    const refusal = swap && this.#refusalOf(swap, from, true);
    if (!swap || refusal || amountTo <= 0n) {
      return refusal ? [refusal] : [];
    }
    const outputAmount = exactAmountText(amountTo, to.decimals, placesOf(swap));
    const output = swapAmountToAtomic(outputAmount, to.decimals, 'outputAmount');
    // An output finer than the allowed places may be cut to nothing, and there is no price to ask
    // for then.
    if (output <= 0n) {
      return [unavailable()];
    }
    let needed: bigint;
    try {
      needed = await this.#inputFor(swap, outputAmount, from.decimals);
    } catch (error) {
      return [exactRefusalRow(error)];
    }
    // Adds the buffer and rounds up, so the amount is never short of it. With a buffer of 50 basis
    // points 1000000 becomes 1005000, and 1000001 becomes 1005002 rather than 1005001.005.
    const amount = (needed * (basisPoints + bufferOf(swap)) + basisPoints - 1n) / basisPoints;
    // The floating quote for the amount just found supplies fees and limits. If it isn't ok, its
    // rows are returned and tell why.
    const rows = await this.#floating.quote(swap, { amount, from, to });
    const [offer] = rows;
    return offer?.ok
      ? [fixedRow(offer, { from, to }, { amount, amountTo: output, amountFrom: amount })]
      : rows;
  }

  /**
   * The floating output is where the search starts. An offer that isn't usable is returned as it
   * is, without asking for any exact price.
   */
  async #fixed(swap: BridgeSwap, order: SwapSides & { readonly amount: bigint }, rows: Rows): Promise<Rows> {
    const { amount, from, to } = order;
    const [offer] = rows;
    if (!offer?.isUsable) {
      return rows;
    }
    let fit: string | null;
    // The budget is the amount with the buffer taken out, rounded down: at 50 basis points 1005000
    // leaves 1000000. That mirrors the addition in `getReceiveQuotes`.
    try {
      fit = await fitExactOutput({
        budget: (amount * basisPoints) / (basisPoints + bufferOf(swap)),
        inDecimals: from.decimals,
        outPlaces: placesOf(swap),
        start: wholeUnits(offer.amountTo ?? 0n, to.decimals),
        ask: (output) => this.#inputFor(swap, output, from.decimals),
      });
    } catch (error) {
      return [exactRefusalRow(error)];
    }
    return fit === null
      ? [unavailable()]
      : [fixedRow(offer, order, { amount, amountTo: swapAmountToAtomic(fit, to.decimals, 'outputAmount') })];
  }

  /** What has to be paid for exactly this output. */
  async #inputFor({ words }: BridgeSwap, outputAmount: string, decimals: number): Promise<bigint> {
    // `countsShare` is taken out so that it isn't sent along. The answer is parsed against the
    // same request that was asked.
    const { countsShare, ...pair } = words;
    const request = { outputAmount, ...pair };
    const answer = await this.#reads.client.fetchFeeEstimate(exactQuestion(request));
    return BridgeExactEstimate.parse(answer, request, this.#reads.clock.now()).inputAtomic(decimals);
  }

  /** What stands against the swap, whatever the amount is. */
  #refusalOf(swap: BridgeSwap, from: SwapSides['from'], isFixed: boolean): ProviderQuote | null {
    const isZanoSale = TindralDollarBridge.isZanoSale(from);
    if (swap.kind === 'payout') {
      return isFixed && isZanoSale ? refusalRow(noFixedZanoSale) : null;
    }
    const { coin, label } = payingCoinOf(swap);
    if (this.#isAvailable(coin) !== 'available') {
      return rawRefusalRow(wrongWalletText(label));
    }
    // A coin that comes in has no fixed rate, and a coin that goes out has none if ZANO pays for
    // it.
    const isFloatOnly = swap.kind === 'coinDeposit' || (swap.kind === 'coinPayout' && isZanoSale);
    return isFixed && isFloatOnly ? refusalRow(noFixedRateFor(swap.coin.symbol)) : null;
  }
}

export const noFixedZanoSale = 'Fixed rate is not supported when selling ZANO.';

export function noFixedRateFor(symbol: string): string {
  return `Fixed rate is not supported for ${symbol} swaps.`;
}

/**
 * The wallet that pays, not the one that receives: a coin payout is paid from Zano whichever coin
 * it delivers.
 */
function payingCoinOf(swap: Exclude<BridgeSwap, { readonly kind: 'payout' }>) {
  switch (swap.kind) {
    case 'coinDeposit':
      return { coin: swap.coin.coinType, label: swap.coin.label };
    case 'coinPayout':
      return { coin: CoinType.zano, label: 'Zano' };
    case 'deposit':
      return swap.route.chain === 'TRON'
        ? { coin: CoinType.tron, label: 'TRON' }
        : { coin: CoinType.ethereum, label: 'Ethereum' };
  }
}

/** The most places that an exact output may have. */
function placesOf(swap: BridgeSwap): number {
  if (swap.kind === 'deposit') {
    return exactPlaces;
  }
  return Math.min(swap.kind === 'payout' ? swap.destination.decimals : swap.coin.decimals, finestPlaces);
}

/**
 * Only deposits have a buffer. With 0 the sums above leave the amount as it was.
 */
function bufferOf(swap: BridgeSwap): bigint {
  return swap.kind === 'deposit' ? BigInt(BridgeDepositRoute.exactBufferBps(swap.route)) : 0n;
}

/** The floating offer with exact amounts. */
function fixedRow(
  offer: ProviderQuote,
  sides: SwapSides,
  amounts: { readonly amount: bigint; readonly amountTo: bigint; readonly amountFrom?: bigint },
): ProviderQuote {
  // Just these fields are taken over, so the floating amounts can't slip into a fixed row.
  const { bridgeFeeShare, depositFee, etaMinutes, max, min } = offer;
  return offerRow(sides, {
    bridgeFeeShare,
    depositFee,
    etaMinutes,
    max,
    min,
    ...amounts,
    rateType: 'fixed',
  });
}

function unavailable(): ProviderQuote {
  return refusalRow('Fixed rate is unavailable for this amount.');
}

/**
 * For refusals by the bridge alone; any other error is thrown on and fails the whole quote. Status
 * 503 is told as a passing state, before the text is looked at.
 */
function exactRefusalRow(error: unknown): ProviderQuote {
  if (!isBridgeRefusal(error)) {
    throw error;
  }
  if (error.statusCode === 503) {
    return refusalRow('Fixed rate is unavailable right now.');
  }
  return refusalRow(
    noExactOutput.test(error.message.slice(0, longestRead))
      ? 'Fixed rate is not supported for bridge swaps.'
      : error.message,
  );
}
