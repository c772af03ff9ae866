/*
 * Prices, opens and follows payouts over the bridge, with TDUSD on Zano as the asset that pays.
 * The public methods hand their bridge call to #ask, which looks up that asset and turns what the
 * call throws into a failure. A quote then passes through priceIn, which takes a row only at
 * exactly the amount asked, and refusalIn explains a row without a usable price. Nothing is kept
 * between calls, so the caller has to bring the quoted cost to open.
 */
import { failureOf } from '#/core/error/failure_of';
import { UnexpectedFailure } from '#/core/error/failures';
import { attempt, fail, ok, type Result } from '#/core/error/result';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { BridgeSwaps } from '#/features/swap/domain/bridge_swaps';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import type { ProviderQuote } from '#/features/swap/domain/quotes/provider_quote';
import { bridgeProviderId } from '#/features/swap/domain/swap_provider';
import type { PrivatePayPayout } from '../domain/private_pay_payout';
import {
  PrivatePayQuote,
  PrivatePayQuoteFailure,
  type PrivatePayQuoteRefusal,
} from '../domain/private_pay_quote';
import type { NewPrivatePayment, PrivatePayRepository } from '../domain/private_pay_repository';

/** Whoever is paid gets exactly what was asked: only the cost can vary. */
const rateType = 'fixed';
const notPaidOut = 'The bridge does not pay this out right now.';

export class PrivatePayRepositoryImpl implements PrivatePayRepository {
  readonly #bridge: BridgeSwaps;

  constructor(bridge: BridgeSwaps) {
    this.#bridge = bridge;
  }

  quote(amount: bigint, { asset: to }: PrivatePayPayout): Promise<Result<PrivatePayQuote>> {
    return this.#ask(async (from) => {
      // amountTo fixes what arrives, and the answer tells what that costs. Only the first row is
      // used.
      const [quote] = await this.#bridge.getReceiveQuotes({ from, to, amountTo: amount, rateType });
      return quote ? priceIn(quote, amount) : fail(new PrivatePayQuoteFailure(notPaidOut));
    });
  }

  open({ address, amount, cost, payout }: NewPrivatePayment): Promise<Result<ProviderOrder>> {
    return this.#ask(async (from) =>
      ok(
        await this.#bridge.createOrder({
          from,
          to: payout.asset,
          amount: cost,
          amountTo: amount,
          withdrawalAddress: address,
        }),
      ),
    );
  }

  status(id: string, { asset: to }: PrivatePayPayout, depositTxId: string): Promise<Result<ProviderOrder>> {
    const question = { provider: bridgeProviderId, id, to, depositHash: depositTxId || null };
    return this.#ask(async (from) => ok(await this.#bridge.getOrderStatus({ ...question, from })));
  }

  async #ask<T>(question: (tdUsd: SwapAsset) => Promise<Result<T>>): Promise<Result<T>> {
    const tdUsd = CuratedSwapAssets.byKey('TDUSD:ZANO');
    if (!tdUsd) {
      return fail(new PrivatePayQuoteFailure(notPaidOut));
    }
    const asked = await attempt(
      () => question(tdUsd),
      (error) => failureOf(error, UnexpectedFailure, 'Private Pay request failed'),
    );
    // The question answers with a Result of its own, which attempt wraps in another: on success
    // the inner one, perhaps itself a refusal, is returned.
    return asked.ok ? asked.value : asked;
  }
}

function priceIn(quote: ProviderQuote, amount: bigint): Result<PrivatePayQuote> {
  const { amountFrom: cost, amountTo, etaMinutes, isUsable } = quote;
  // A usable row can still lack a price. Zero counts as none, so a cost in a PrivatePayQuote made
  // here is above zero.
  if (!isUsable || cost === null || cost <= 0n) {
    return fail(refusalIn(quote));
  }
  return amountTo === amount
    ? ok(new PrivatePayQuote({ amount, cost, etaMinutes }))
    : fail(new PrivatePayQuoteFailure('The bridge priced another amount than the one asked.'));
}

function refusalIn({ error, isUsable, max, min }: ProviderQuote): PrivatePayQuoteFailure {
  const detail = error?.trim() || null;
  // Hides the imported fail within this function: it builds the bare failure, which priceIn wraps
  // in a Result.
  const fail = (refusal: PrivatePayQuoteRefusal, bound: bigint | null = null) =>
    new PrivatePayQuoteFailure(detail ?? 'The bridge gave no price.', refusal, bound, detail);
  // Limits count only for an unusable row, and a limit of 0n is taken for none. The minimum goes
  // first: min 50_000n gives belowMinimum with that bound, min 0n with max 50_000n gives
  // aboveMaximum.
  if (!isUsable && min !== null && min > 0n) {
    return fail('belowMinimum', min);
  }
  return !isUsable && max !== null && max > 0n ? fail('aboveMaximum', max) : fail('unavailable');
}
