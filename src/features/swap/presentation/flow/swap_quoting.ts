/*
 * Turns the typed amount into quotes, either from the providers or, on the 'native' route, from
 * the swaps within Zano. Each `ask` ends the one before and takes a new number. After every wait
 * that number is compared with the newest, so a slow answer to an old question can't overwrite a
 * later one. Once the last question is settled for an amount above zero, a timer starts that
 * reports the quotes as old. Quotes, their amount and the native quote are replaced together, so
 * they don't get mixed.
 */
import { dollarTokenAssetId } from '#/config/deployment';
import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapAssetCatalog } from '#/core/swaps/swap_asset_catalog';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { SwapPair } from '../../domain/native/swap_pair';
import type { SwapPairGraph } from '../../domain/native/swap_pair_graph';
import { nativeProviderQuote } from '../../domain/native/swap_quote';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { nativeProviderId } from '../../domain/swap_provider';
import type { GetProviderQuotes } from '../../domain/use_cases/get_provider_quotes';
import type { GetSwapPairs } from '../../domain/use_cases/get_swap_pairs';
import type { GetSwapQuote } from '../../domain/use_cases/get_swap_quote';
import type { UnifiedSwapQuoteRequested } from '../unified_swap_event';
import type { SwapRateType } from '../unified_swap_fields';
import { noQuoteMessage } from './no_quote_message';
import { quoteErrorOf } from './quote_error_of';
import type { SwapScope } from './swap_scope';

export interface SwapQuotingParts {
  readonly getProviderQuotes: Pick<GetProviderQuotes, 'call'>;
  readonly getSwapPairs: Pick<GetSwapPairs, 'call'>;
  readonly getSwapQuote: Pick<GetSwapQuote, 'call'>;
  /** Asks again after the kind of rate was changed. */
  readonly retry: () => void;
  /** The quotes have become old. */
  readonly onOld: () => void;
  readonly clock: { elapsed(): number };
}

type HowToAsk = Pick<UnifiedSwapQuoteRequested, 'afterRateSwitch' | 'isRenewal'>;

/** Prices move on, and services come back. */
const lifeMs = 60_000;

/**
 * Spread into a change, it clears what belongs to an earlier answer. Fields named after it in the
 * same change win over it.
 */
const none = { quotes: [], quotedAmount: null, nativeQuote: null } as const;

/** Turns the form into quotes. Only the answer to the last question counts. */
export class SwapQuoting {
  readonly #parts: SwapQuotingParts;
  #lastQuestion = 0;
  /**
   * Loaded at the first native question and then kept as long as this object. After a failed load
   * it stays null, and the next question tries again.
   */
  #pairs: SwapPairGraph | null = null;
  #hasUserChosen = false;
  #answeredAt = 0;
  #cancelAging: Cancel = () => {};

  constructor(parts: SwapQuotingParts) {
    this.#parts = parts;
  }

  /** The user has said what kind of rate it is to be, so it stays. */
  keepRateType(): void {
    this.#hasUserChosen = true;
  }

  async ask(swap: SwapScope, how: HowToAsk): Promise<void> {
    const { clock, onOld } = this.#parts;
    // This comes before the number is read: it raises the number, so the other order would make
    // this question outdated from its start.
    this.end();
    const question = this.#lastQuestion;
    const isLast = () => question === this.#lastQuestion;
    await this.#ask(swap, how, isLast);
    // Failed questions start the timer too, not only answered ones. An empty form has nothing that
    // could age, and null counts as zero here.
    if (isLast() && (swap.state.typedAtomic ?? 0n) > 0n) {
      this.#answeredAt = clock.elapsed();
      this.#cancelAging = startTimer(lifeMs, onOld);
    }
  }

  /** Timers stand still while the device sleeps. */
  get isOld(): boolean {
    // Measured by the clock and not by the timer: answered at 10,000, the quotes are old from
    // 70,000 on, even if the timer hasn't fired yet.
    return this.#parts.clock.elapsed() - this.#answeredAt >= lifeMs;
  }

  /** No answer that is on its way counts any more. */
  end(): void {
    this.#cancelAging();
    this.#lastQuestion += 1;
  }

  async #ask(
    swap: SwapScope,
    { afterRateSwitch, isRenewal = false }: HowToAsk,
    isLast: () => boolean,
  ): Promise<void> {
    const { amountSide, from, rateType, route, to, typedAtomic: amount } = swap.state;
    // Nothing typed, or zero: no service is asked, and quotes for an earlier amount go away.
    if (amount === null || amount <= 0n) {
      swap.change({ ...none, quoting: false, quoteError: null });
      return;
    }
    // A renewal goes on quietly: the form doesn't show that it is waiting, and an error stays
    // until the new answer replaces it.
    if (!isRenewal) {
      swap.change({ quoting: true, quoteError: null });
    }
    if (route === 'native') {
      await this.#askWithinZano(swap, amount, isLast);
      return;
    }
    const result = await this.#parts.getProviderQuotes.call(
      amountSide === 'receive' ? { from, to, rateType, amountTo: amount } : { from, to, rateType, amount },
    );
    if (!isLast()) {
      return;
    }
    if (!result.ok) {
      swap.change({ ...none, quoting: false, quoteError: quoteErrorOf(result.failure) });
      return;
    }
    const quotes = result.value;
    // The switch happens at most once in a row. If all lack 'fixed', it asks for 'float' with
    // `afterRateSwitch` set, and should they lack that as well, it doesn't go back to 'fixed' and
    // round in circles.
    const otherRateType = afterRateSwitch || this.#hasUserChosen ? null : onlyOtherRateType(quotes, rateType);
    if (otherRateType) {
      swap.change({ rateType: otherRateType });
      this.#parts.retry();
      return;
    }
    // Unusable quotes are kept in the state as well; the message is only set when not a single one
    // can be used.
    const isAnyUsable = quotes.some(({ isUsable }) => isUsable);
    const quoteError = isAnyUsable ? null : noQuoteMessage(quotes);
    swap.change({ ...none, quoting: false, quotes, quotedAmount: amount, quoteError });
  }

  async #askWithinZano(swap: SwapScope, amount: bigint, isLast: () => boolean): Promise<void> {
    const { getSwapPairs, getSwapQuote } = this.#parts;
    if (!this.#pairs) {
      const pairs = await getSwapPairs.call();
      if (!isLast()) {
        return;
      }
      this.#pairs = pairs.ok ? pairs.value : null;
    }
    // Needs the pairs from above, as an asset without an id is looked up in them by its ticker.
    const from = this.#zanoAssetOf(swap.state.from);
    const to = this.#zanoAssetOf(swap.state.to);
    if (!from || !to) {
      swap.change({ ...none, quoting: false, quoteError: SwapFailureMessages.pairUnavailable });
      return;
    }
    const result = await getSwapQuote.call({ pair: new SwapPair({ from, to }), amount });
    if (!isLast()) {
      return;
    }
    if (!result.ok) {
      swap.change({ ...none, quoting: false, quoteError: quoteErrorOf(result.failure) });
      return;
    }
    // The single native quote is also wrapped as a provider's quote, so the list holds one entry,
    // and that one is selected at once.
    swap.change({
      quoting: false,
      quotes: [nativeProviderQuote(result.value)],
      quotedAmount: amount,
      nativeQuote: result.value,
      selectedProviderId: nativeProviderId,
      quoteError: null,
    });
  }

  /**
   * An asset id decides first, then the ticker among the traded pairs. The last resort yields an
   * asset for whatever it is given, so it only counts when it is ZANO itself or the dollar token.
   * Null leads to the message that the pair is unavailable.
   */
  #zanoAssetOf(asset: SwapAsset): Asset | null {
    const { assetId, decimals, displayTicker } = asset;
    if (assetId) {
      return SwapAssetCatalog.assetFor(assetId, displayTicker, decimals);
    }
    const traded = this.#pairs?.assetByTicker(displayTicker);
    if (traded) {
      return traded;
    }
    const shown = swapFormattingAsset(asset);
    return [nativeAsset(CoinType.zano).id, dollarTokenAssetId].includes(shown.id) ? shown : null;
  }
}

/** All who swap this pair lack the wanted kind of rate. */
function onlyOtherRateType(quotes: readonly ProviderQuote[], rateType: SwapRateType): SwapRateType | null {
  const ofPair = quotes.filter(({ isPairUnsupported }) => !isPairUnsupported);
  // The length is tested because `every` is true for an empty list. With 'fixed' wanted, two
  // quotes that lack 'fixed' and one that doesn't know the pair give 'float'.
  const isLacking = ofPair.length > 0 && ofPair.every((quote) => quote.unsupportedRateType === rateType);
  if (!isLacking || quotes.some(({ isUsable }) => isUsable)) {
    return null;
  }
  return rateType === 'fixed' ? 'float' : 'fixed';
}
