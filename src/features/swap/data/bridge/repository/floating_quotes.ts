/*
 * Turns a way through the bridge and an amount into at most one row: an offer with its limits, or
 * a refusal in words for the user. The kind of the swap picks the method, which asks for an
 * estimate, lets a class from the domain read its figures, checks the limits and only then builds
 * the offer. A no from the bridge travels as a returned Refusal. Other failures are thrown, except
 * where a figure is merely nice to have: then it is left out.
 */
import { ServerException } from '#/core/error/exceptions';
import type { JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import type { BridgeCoin } from '../../../domain/bridge/bridge_coin';
import { CoinDepositEstimate } from '../../../domain/bridge/estimates/coin_deposit_estimate';
import { CoinPayoutEstimate } from '../../../domain/bridge/estimates/coin_payout_estimate';
import type { CoinSwapEstimate } from '../../../domain/bridge/estimates/coin_swap_estimate';
import { TronPayoutFloor } from '../../../domain/bridge/estimates/tron_payout_floor';
import { ZanoCoinPayoutEstimate } from '../../../domain/bridge/estimates/zano_coin_payout_estimate';
import { ZanoPayoutEstimate } from '../../../domain/bridge/estimates/zano_payout_estimate';
import { ZanoSaleEstimate } from '../../../domain/bridge/estimates/zano_sale_estimate';
import { figure } from '../../../domain/bridge/figure';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { TronDepositEstimate } from '../../../domain/bridge/tron_deposit_estimate';
import type { ProviderQuote } from '../../../domain/quotes/provider_quote';
import type { SwapSides } from '../../../domain/swap_sides';
import { wholeUnits } from '../bridge_amounts';
import { isBridgeRefusal } from '../bridge_server_exception';
import { type BridgeReads, onlyAppException } from './bridge_reads';
import {
  atomicBound,
  atomicOf,
  isUnavailable,
  netOfShare,
  offerRow,
  outputAtomic,
  rawRefusalRow,
  refusalRow,
} from './bridge_rows';
import type { BridgeSwap } from './bridge_swap';

export type EstimateTronDeposit = (amount: bigint) => Promise<TronDepositEstimate | null>;

/**
 * Coin deposits and coin payouts are one member of the union, so they must be named together:
 * Of<'coinDeposit'> alone would be never.
 */
type Of<Kind> = Extract<BridgeSwap, { readonly kind: Kind }>;
type AmountAndSides = SwapSides & { readonly amount: bigint };

/** What an amount brings at a floating rate: an offer, or why there is none. */
export class FloatingQuotes {
  readonly #reads: BridgeReads;
  readonly #estimateTronDeposit: EstimateTronDeposit;

  constructor(reads: BridgeReads, estimateTronDeposit: EstimateTronDeposit) {
    this.#reads = reads;
    this.#estimateTronDeposit = estimateTronDeposit;
  }

  async quote(swap: BridgeSwap, order: AmountAndSides): Promise<readonly ProviderQuote[]> {
    if (swap.kind === 'deposit') {
      return [await this.#deposit(swap, order)];
    }
    if (swap.kind !== 'payout') {
      return [await this.#coin(swap, order)];
    }
    if (TindralDollarBridge.isZanoSale(order.from)) {
      // ZANO isn't sold towards TRON. The empty list means "no such offer", and no estimate is
      // asked for.
      return swap.destination.chain === 'TRON' ? [] : [await this.#zanoSale(swap, order)];
    }
    return [await this.#payout(swap, order)];
  }

  async #payout(swap: Of<'payout'>, order: AmountAndSides): Promise<ProviderQuote> {
    const { amount, from, to } = order;
    if (TindralDollarBridge.isPricedByRates(swap.destination)) {
      const rates = await this.#reads.rates();
      // The rates know nothing of our share, so it is taken off here. With "buy" at 1 and no fee,
      // 100 tdUSD (1,000,000 units at 4 places) bring 100,000,000 units at 6 places, and
      // 99,600,000 are shown.
      const amountTo = netOfShare(rates.receiveAmount(amount, from.decimals, to.decimals));
      return offerRow(order, { amount, amountTo });
    }
    const answer = await this.#estimate(swap, order);
    if (answer instanceof Refusal) {
      return rawRefusalRow(answer.text);
    }
    if (swap.destination.chain !== 'TRON') {
      return offerRow(order, { amount, amountTo: outputAtomic(answer, to) });
    }
    const floor = TronPayoutFloor.fromEstimate(answer);
    const { bridgeFee } = floor;
    // The fee is told as a part of the amount: 2 on 100 tdUSD is 0.02. An unknown fee stays null,
    // so that it isn't shown as free.
    return floor.blocks(amount, from.decimals)
      ? rawRefusalRow(floor.blockedMessage)
      : offerRow(order, {
          amount,
          amountTo: outputAtomic(answer, to),
          min: floor.minAmountIn(from.decimals),
          bridgeFeeShare: bridgeFee === null ? null : bridgeFee / wholeUnits(amount, from.decimals),
        });
  }

  async #zanoSale(swap: Of<'payout'>, order: AmountAndSides): Promise<ProviderQuote> {
    const { amount, from, to } = order;
    // With this option a refusal of any status becomes a row. Without it that holds for a 400
    // alone, and the rest is thrown.
    const answer = await this.#estimate(swap, order, { isUnavailableRefusal: true });
    if (answer instanceof Refusal) {
      return rawRefusalRow(answer.text);
    }
    const estimate = ZanoSaleEstimate.fromEstimate(answer);
    if (!estimate) {
      throw new ServerException('TindralDollar bridge estimate carried no usable ZANO sale figures');
    }
    const zano = wholeUnits(amount, from.decimals);
    const { maxSellZano } = estimate;
    return estimate.blocks(zano)
      ? rawRefusalRow(estimate.blockedMessage(zano))
      : offerRow(order, {
          amount,
          amountTo: outputAtomic(estimate, to),
          min: atomicOf(estimate.minAmountIn(zano), from),
          max: maxSellZano === null ? null : atomicOf(maxSellZano, from),
        });
  }

  async #deposit(swap: Of<'deposit'>, order: AmountAndSides): Promise<ProviderQuote> {
    const { amount, to } = order;
    const isForZano = swap.words.outputAsset === 'ZANO';
    // Started before the estimate and awaited after it, so the two requests run side by side. An
    // early return may leave the promise behind, which does no harm because #tronCost catches its
    // errors.
    const tron = swap.route.chain === 'TRON' ? this.#tronCost(amount) : null;
    let answer: JsonObject | Refusal;
    try {
      answer = await this.#estimate(swap, order);
    } catch (error) {
      // A 503 for a payout in ZANO is a refusal that may carry figures in its payload. It gets
      // here as an error because #estimate was called without isUnavailableRefusal; as a Refusal
      // it would have lost the payload.
      if (!isForZano || !isUnavailable(error)) {
        throw error;
      }
      const estimate = error.payload && ZanoPayoutEstimate.fromEstimate(error.payload);
      // The second estimate is worth its request only if there is a limit to convert. Otherwise
      // the row has no maximum.
      const max = estimate && estimate.limit > 0 ? await this.#mostForZano(swap, order, estimate) : null;
      return rawRefusalRow(error.message, max);
    }
    if (answer instanceof Refusal) {
      return rawRefusalRow(answer.text);
    }
    const zano = isForZano ? ZanoPayoutEstimate.fromEstimate(answer) : null;
    if (zano?.isBlocked) {
      // Even a blocked amount is told with the most that would fit, so that the user can lower it.
      return rawRefusalRow(zano.blockedMessage, await this.#mostForZano(swap, order, zano));
    }
    // The words of a deposit don't count our share, so it comes off here. A negative rest is
    // offered as 0 below.
    const output = netOfShare(outputAtomic(answer, to));
    const cost = await tron;
    // Two limits may hold at once: what the bridge pays out in ZANO and what the deposit on TRON
    // allows. Either may be missing, and the smaller one that is known becomes the maximum.
    const limits = [zano?.maxAmountIn(amount, zano.tdusdValue), cost?.maxAmount];
    return offerRow(order, {
      amount,
      amountTo: output > 0n ? output : 0n,
      max: limits.reduce((least: bigint | null, limit) => smaller(least, limit ?? null), null),
      depositFee: cost?.networkFee ?? null,
    });
  }

  async #coin(swap: Of<'coinDeposit' | 'coinPayout'>, order: AmountAndSides): Promise<ProviderQuote> {
    const { amount, from, to } = order;
    const { coin, kind } = swap;
    // Only a known "closed" refuses. Null means that the status couldn't be read, and then the
    // estimate decides.
    if ((await this.#reads.isCoinOpen(coin, kind === 'coinDeposit')) === false) {
      return refusalRow(closedText(swap));
    }
    const answer = await this.#estimate(swap, order, { isUnavailableRefusal: true });
    if (answer instanceof Refusal) {
      return refusalRow(answer.text);
    }
    const estimate = coinEstimate(swap, order, answer);
    // Figures that can't be used are a broken answer and not a refusal, so this is thrown instead
    // of shown as the bridge's no.
    if (!estimate) {
      throw new ServerException(`TindralDollar bridge estimate carried no usable ${coin.symbol} figures`);
    }
    const coins = wholeUnits(amount, from.decimals);
    // The minimum is rounded up and the maximum down, so an amount at either bound, in whole units
    // of the asset, still lies within the bridge's limits.
    return estimate.blocks(coins)
      ? refusalRow(estimate.blockedMessage(coins))
      : offerRow(order, {
          amount,
          amountTo: outputAtomic(estimate, to),
          min: atomicBound(estimate.minAmountIn(coins), from, 'up'),
          max: atomicBound(estimate.maxAmountIn(coins), from, 'down'),
        });
  }

  async #estimate(
    { words }: BridgeSwap,
    { amount, from }: AmountAndSides,
    { isUnavailableRefusal = false } = {},
  ): Promise<JsonObject | Refusal> {
    try {
      // The await matters: if the bare promise were returned, its rejection would pass by the
      // catch below.
      return await this.#reads.estimate(words, amount, from.decimals);
    } catch (error) {
      if (isBridgeRefusal(error) && (isUnavailableRefusal || error.statusCode === 400)) {
        return new Refusal(error.message);
      }
      throw error;
    }
  }

  /** What fits into the limit for ZANO, by what the deposit is worth in tdUSD. Null: nobody knows. */
  async #mostForZano(
    { words }: BridgeSwap,
    { amount, from }: AmountAndSides,
    estimate: ZanoPayoutEstimate,
  ): Promise<bigint | null> {
    try {
      // Asks for the same deposit once more without an output asset, to learn its worth in tdUSD.
      // The limit for ZANO is scaled by that worth.
      const inDollars = await this.#reads.estimate({ ...words, outputAsset: null }, amount, from.decimals);
      const value = figure(inDollars.estimatedOutput) ?? 0;
      return value > 0 ? estimate.maxAmountIn(amount, value) : null;
    } catch (error) {
      // An AppException costs just the maximum. Anything else is thrown on by onlyAppException,
      // before the line is logged.
      AppLogger.d(`Bridge: no limit for ZANO: ${onlyAppException(error)}`);
      return null;
    }
  }

  async #tronCost(amount: bigint): Promise<TronDepositEstimate | null> {
    try {
      return await this.#estimateTronDeposit(amount);
    } catch (error) {
      // Every error ends here, whatever its type: the offer is still good without the network fee
      // and the limit of the deposit.
      AppLogger.d(`Bridge: TRON deposit cost unavailable: ${error}`);
      return null;
    }
  }
}

/** The bridge's own words for a no. */
class Refusal {
  /**
   * It is returned and not thrown, so that each caller picks the row: coins go through refusalRow,
   * which cleans the text, and the others keep it raw.
   */
  constructor(readonly text: string) {}
}

export function closedText({ coin, kind }: Of<'coinDeposit' | 'coinPayout'>): string {
  const what = kind === 'coinDeposit' ? 'taking' : 'paying out';
  return `The bridge is not ${what} ${coin.symbol} right now. Try again later.`;
}

export function coinEstimate(
  { coin, kind }: { readonly coin: BridgeCoin; readonly kind: 'coinDeposit' | 'coinPayout' },
  { from }: SwapSides,
  answer: JsonObject,
): CoinSwapEstimate | null {
  // A payout of coins has different figures when ZANO is sold for it than when tdUSD is paid in,
  // hence the look at the source asset.
  if (kind === 'coinDeposit') {
    return CoinDepositEstimate.fromEstimate(coin, answer);
  }
  return TindralDollarBridge.isZanoSale(from)
    ? ZanoCoinPayoutEstimate.fromEstimate(coin, answer)
    : CoinPayoutEstimate.fromEstimate(coin, answer);
}

function smaller(a: bigint | null, b: bigint | null): bigint | null {
  // Null is "no limit" and loses to any number: null and 500 give 500, 500 and 300 give 300, and
  // two nulls stay null.
  return a === null || (b !== null && b < a) ? b : a;
}
