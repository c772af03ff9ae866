/*
 * Puts the outside providers and the bridge behind one repository. Quotes are asked of both sides
 * and sorted together, while orders and status questions go to the one side that `provider` names.
 * The bridge reports trouble by throwing and the outside by a `Result`, so calls to the bridge are
 * wrapped before the two meet.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { UnexpectedFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { AppLogger } from '#/core/utils/logger';
import type { BridgeSwaps } from '../domain/bridge_swaps';
import type { ProviderOrder } from '../domain/orders/provider_order';
import type {
  NewProviderOrder,
  OrderQuestion,
  ProviderSwapRepository,
  QuotesOrder,
  ReceiveQuotesOrder,
} from '../domain/provider_swap_repository';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import { bridgeProviderId, type SwapProvider } from '../domain/swap_provider';
import { attemptSwapRequest } from './attempt_swap_request';

type Quotes = readonly ProviderQuote[];

/** The outside providers and the dollar bridge, as one. */
export class CompositeProviderSwapRepository implements ProviderSwapRepository {
  readonly #outside: ProviderSwapRepository;
  readonly #bridge: BridgeSwaps;

  constructor(outside: ProviderSwapRepository, bridge: BridgeSwaps) {
    this.#outside = outside;
    this.#bridge = bridge;
  }

  /**
   * Lists the outside providers alone; the bridge shows up only through its quotes.
   */
  getProviders(): Promise<Result<readonly SwapProvider[]>> {
    return this.#outside.getProviders();
  }

  getCurrencies(): Promise<Result<readonly SwapAsset[]>> {
    return this.#outside.getCurrencies();
  }

  async getQuotes(order: QuotesOrder): Promise<Result<Quotes>> {
    // Both requests start before either is awaited, so the slower one sets the waiting time, not
    // the sum. The fixed pair also lets the results be spread into `merged`.
    const asked = [
      this.#outside.getQuotes(order),
      bridgeQuotes(() => this.#bridge.getQuotes(order)),
    ] as const;
    return merged(...(await Promise.all(asked)), { byCost: false });
  }

  async getReceiveQuotes(order: ReceiveQuotesOrder): Promise<Result<Quotes>> {
    const asked = [
      this.#outside.getReceiveQuotes(order),
      bridgeQuotes(() => this.#bridge.getReceiveQuotes(order)),
    ] as const;
    // The payout is given here, so the cheapest quote comes first; in `getQuotes` it is the
    // highest payout.
    return merged(...(await Promise.all(asked)), { byCost: true });
  }

  async createOrder(order: NewProviderOrder): Promise<Result<ProviderOrder>> {
    const { amount, amountTo = null, from, provider, rateType, to, withdrawalAddress } = order;
    if (provider !== bridgeProviderId) {
      // The outside answer may carry another provider name, but later status questions are routed
      // by this field, so the requested name is put back.
      const created = await this.#outside.createOrder(order);
      // Its id means nothing to others, whatever name the answer has.
      return created.ok ? ok(created.value.copyWith({ provider })) : created;
    }
    if (!FeatureFlags.enableSwap) {
      return fail(new UnexpectedFailure('This swap is not available in this version.'));
    }
    // A floating order promises no payout, so its `amountTo` is dropped. Without a rate type the
    // order doesn't count as floating and keeps it.
    const isFloating = rateType?.toLowerCase() === 'float';
    return attemptSwapRequest(() =>
      this.#bridge.createOrder({
        amount,
        amountTo: isFloating ? null : amountTo,
        from,
        to,
        withdrawalAddress,
      }),
    );
  }

  /**
   * Doesn't look at the swap flag, so bridge orders can still be followed while new ones are
   * refused.
   */
  async getOrderStatus(question: OrderQuestion): Promise<Result<ProviderOrder>> {
    return question.provider === bridgeProviderId
      ? attemptSwapRequest(() => this.#bridge.getOrderStatus(question))
      : this.#outside.getOrderStatus(question);
  }
}

/** None when the bridge can't be asked: the providers may have some. */
async function bridgeQuotes(ask: () => Promise<Quotes>): Promise<Quotes> {
  if (!FeatureFlags.enableSwap) {
    return [];
  }
  try {
    // The `await` is needed: without it a rejection would leave this function past the `catch` and
    // fail the quotes of both sides.
    return await ask();
  } catch (error) {
    AppLogger.w(`TindralDollar bridge quote unavailable: ${error}`);
    return [];
  }
}

function merged(outside: Result<Quotes>, bridge: Quotes, order: { byCost: boolean }): Result<Quotes> {
  // The outside failure is told only if the bridge has nothing to offer. When the outside succeeds
  // with no quotes, the result is an empty success.
  if (!outside.ok && bridge.length === 0) {
    return outside;
  }
  return ok(ProviderQuote.sorted([...(outside.ok ? outside.value : []), ...bridge], order));
}
