/*
 * Reads the payout address, balances, prices and currencies, and puts them into the form's state.
 * Each read stands alone and changes its own fields, so they need no order among themselves.
 * Prices are the exception in their effect: they can alter the typed amount, and then new quotes
 * are requested. Failed results don't throw here; they are passed over or logged.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import type { Result } from '#/core/error/result';
import type { PriceService } from '#/core/prices/price_service';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { AppLogger } from '#/core/utils/logger';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import type { GetSwapCurrencies } from '../../domain/use_cases/get_swap_currencies';
import type { GetSwapPayoutAddress } from '../../domain/use_cases/get_swap_payout_address';
import type { GetSwapProviders } from '../../domain/use_cases/get_swap_providers';
import { inKnownUnit } from './swap_inputs';
import type { SwapScope } from './swap_scope';

export interface SwapReadsParts {
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly getPayoutAddress: Pick<GetSwapPayoutAddress, 'call'>;
  readonly getProviders: Pick<GetSwapProviders, 'call'>;
  readonly getCurrencies: Pick<GetSwapCurrencies, 'call'>;
  readonly prices: Pick<PriceService, 'usdPrices'>;
  readonly requestQuotes: () => void;
}

/** What the form knows about the wallet and the market. What can't be read stays as it was. */
export class SwapReads {
  readonly #parts: SwapReadsParts;

  constructor(parts: SwapReadsParts) {
    this.#parts = parts;
  }

  payoutAddress(): Promise<Result<string>> {
    return this.#parts.getPayoutAddress.call();
  }

  async readBalances(swap: SwapScope): Promise<void> {
    const address = await this.#parts.getPayoutAddress.call();
    const balances = await this.#parts.getBalances.call();
    // Takes one figure out of each balance, so the state gets two maps with the same ids. A failed
    // read gives undefined, not an empty map, which would look like an empty wallet.
    const amounts = (kind: 'unlocked' | 'total') =>
      balances.ok ? new Map([...balances.value].map(([id, balance]) => [id, balance[kind]])) : undefined;
    swap.change({
      walletAddress: address.ok ? address.value : undefined,
      unlockedBalances: amounts('unlocked'),
      totalBalances: amounts('total'),
    });
  }

  /** What was confirmed keeps its price: in dollars it would be another amount. */
  async readPrices(swap: SwapScope): Promise<void> {
    const { coin, from, to } = swap.state;
    // The set drops an asset object that occurs twice, as when the wallet's own coin is also one
    // side of the swap.
    const answer = await this.#parts.prices.usdPrices([
      ...new Set([swapFormattingAsset(from), swapFormattingAsset(to), nativeAsset(coin)]),
    ]);
    // Read again after the wait, as the user may have typed or confirmed in the meantime.
    const { status, typedAtomic, usdPrices } = swap.state;
    if (status !== 'form') {
      // In a map built from two lists the later entry wins. Here a known price of 2.0 outlasts a
      // new 2.1, and only missing prices are added; in the form below, the order is reversed and
      // 2.1 wins.
      swap.change({ usdPrices: new Map([...answer, ...usdPrices]) });
      return;
    }
    const next = inKnownUnit(swap.state.copyWith({ usdPrices: new Map([...usdPrices, ...answer]) }));
    swap.change(next);
    // An amount typed in dollars can come to other atomic units at the new price, and the quotes
    // at hand were made for the old ones.
    if (next.typedAtomic !== typedAtomic) {
      this.#parts.requestQuotes();
    }
  }

  async readCatalogue(swap: SwapScope): Promise<void> {
    const result = await this.#parts.getCurrencies.call();
    // An empty list is passed over without a word, so it can't wipe out a catalogue that is
    // already there.
    if (!result.ok) {
      AppLogger.w(`UnifiedSwap: catalogue unavailable: ${result.failure.message}`);
    } else if (result.value.length > 0) {
      swap.change({ catalogue: result.value });
    }
  }

  /** The list isn't used here: whoever asks for it next has it at once. */
  async warmProviders(): Promise<void> {
    const result = await this.#parts.getProviders.call();
    if (!result.ok) {
      AppLogger.w(`UnifiedSwap: provider list unavailable: ${result.failure.message}`);
    }
  }
}
