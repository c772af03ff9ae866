/*
 * Turns swap questions into proxy queries and the JSON answers into domain objects. Each public
 * method works inside `attemptSwapRequest`, so that an exception from the client or a parser comes
 * back as a failed `Result`. Atomic amounts leave as decimal texts, scaled by the decimals of the
 * asset they count, and the parsers turn them back with the same `sides`. The instance remembers
 * two things: the currency list once it isn't empty, and the status of each order for a short
 * time.
 */
import { ServerException } from '#/core/error/exceptions';
import type { Result } from '#/core/error/result';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { TtlCache } from '#/core/utils/ttl_cache';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import type {
  NewProviderOrder,
  OrderQuestion,
  ProviderSwapRepository,
  QuotesOrder,
  ReceiveQuotesOrder,
} from '../../domain/provider_swap_repository';
import { ProviderQuote } from '../../domain/quotes/provider_quote';
import type { SwapProvider } from '../../domain/swap_provider';
import type { SwapSides } from '../../domain/swap_sides';
import { attemptSwapRequest } from '../attempt_swap_request';
import {
  parseProviderOrder,
  parseProviderQuotes,
  parseSwapCurrencies,
  parseSwapProviders,
} from './read_proxy_answers';
import type { SwapProxyClient } from './swap_proxy_client';

const statusLifeMs = 15_000;

/**
 * Keeps with the order whether a hash was sent for it, because an answer given without one can't
 * stand in for an answer given with one.
 */
interface KnownStatus {
  readonly order: ProviderOrder;
  /** The provider was told the deposit's transaction, and may know more for it. */
  readonly hadHash: boolean;
}

/** The outside providers, behind the proxy. */
export class ProviderSwapRepositoryImpl implements ProviderSwapRepository {
  readonly #client: SwapProxyClient;
  readonly #statuses: TtlCache<KnownStatus>;
  /**
   * Empty stands for "not known yet", so an empty answer leads to another request at the next
   * call.
   */
  #currencies: readonly SwapAsset[] = [];

  constructor(client: SwapProxyClient, clock: DeviceClock) {
    this.#client = client;
    this.#statuses = new TtlCache(clock, statusLifeMs);
  }

  getProviders(): Promise<Result<readonly SwapProvider[]>> {
    return attemptSwapRequest(async () => parseSwapProviders(await this.#client.fetchProviders()));
  }

  getCurrencies(): Promise<Result<readonly SwapAsset[]>> {
    return attemptSwapRequest(async () => {
      if (this.#currencies.length === 0) {
        // Assigned after the parsing has succeeded: a failed request or an unreadable answer
        // leaves the list empty and the next call tries again.
        this.#currencies = parseSwapCurrencies(await this.#client.fetchCurrencies());
      }
      return this.#currencies;
    });
  }

  getQuotes({ amount, rateType, ...sides }: QuotesOrder): Promise<Result<readonly ProviderQuote[]>> {
    return attemptSwapRequest(async () => {
      // The amount counts the asset to send, so `from` gives the scale: 1_050_000n with 8 decimals
      // becomes "0.0105".
      const query = { ...wirePair(sides), amount: atomicToDecimal(amount, sides.from.decimals), rateType };
      return ProviderQuote.sorted(parseProviderQuotes(await this.#client.fetchQuotes(query), sides));
    });
  }

  getReceiveQuotes({
    amountTo,
    rateType,
    ...sides
  }: ReceiveQuotesOrder): Promise<Result<readonly ProviderQuote[]>> {
    return attemptSwapRequest(async () => {
      // Here the amount counts the asset to receive. Scaling it by `from.decimals` would ask for a
      // wrong amount wherever the two assets differ in decimals.
      const amount = atomicToDecimal(amountTo, sides.to.decimals);
      const query = { ...wirePair(sides), amount, rateType, side: 'receive' } as const;
      const answer = await this.#client.fetchQuotes(query);
      // With the amount to receive given, offers differ in what they cost. `byReceiveAmount` makes
      // the parser read that cost, and `byCost` sorts by it.
      return ProviderQuote.sorted(parseProviderQuotes(answer, sides, { byReceiveAmount: true }), {
        byCost: true,
      });
    });
  }

  createOrder(order: NewProviderOrder): Promise<Result<ProviderOrder>> {
    const { amount, amountTo, from, provider, rateType, refundAddress, to, withdrawalAddress } = order;
    const { withdrawalExtraId } = order;
    // Undefined and null both mean an order by the amount to send. 0n is a given amount and makes
    // it an order by payout.
    const isForPayout = (amountTo ?? null) !== null;
    // The amount and `side` must change together, since the proxy takes `amount` as the sum to
    // send unless `side` says "receive". Optional texts that are empty, null or missing are left
    // out of the body by the conditional spreads.
    return attemptSwapRequest(async () =>
      parseProviderOrder(
        await this.#client.createOrder({
          provider,
          ...wirePair(order),
          amount: isForPayout
            ? atomicToDecimal(amountTo ?? 0n, to.decimals)
            : atomicToDecimal(amount, from.decimals),
          withdrawalAddress,
          rateType: rateType ?? 'fixed',
          ...(withdrawalExtraId && { withdrawalExtraId }),
          ...(refundAddress && { refundAddress }),
          ...(isForPayout && { side: 'receive' }),
        }),
        order,
      ),
    );
  }

  getOrderStatus({ depositHash, id, provider, ...sides }: OrderQuestion): Promise<Result<ProviderOrder>> {
    return attemptSwapRequest(async () => {
      const hash = depositHash?.trim() ?? '';
      // Both assets belong to the key, because the amounts in a kept order were read with their
      // decimals.
      const key = [provider, id, sides.from.key, sides.to.key].join('|');
      const known = this.#statuses.get(key);
      // A question without a hash takes any kept answer. One with a hash needs an answer that was
      // also given for a hash; otherwise the provider is asked again before the entry has run out.
      if (known && (hash === '' || known.hadHash)) {
        return known.order;
      }
      const answer = await this.#client.fetchStatus({ provider, id, ...(hash && { depositHash: hash }) });
      const order = parseProviderOrder(answer, sides);
      // Checked before `put`, so that the status of another order is neither returned nor kept
      // under this key.
      if (order.id !== id) {
        throw new ServerException('The swap service answered about another order');
      }
      this.#statuses.put(key, { order, hadHash: hash !== '' });
      return order;
    });
  }
}

/**
 * The wire wants capitals, whatever case the asset has. Callers may pass a whole order: just these
 * four fields come out, so spreading the result adds nothing else to the request.
 */
function wirePair({ from, to }: SwapSides) {
  return {
    coinFrom: from.ticker.toUpperCase(),
    networkFrom: from.network.toUpperCase(),
    coinTo: to.ticker.toUpperCase(),
    networkTo: to.network.toUpperCase(),
  };
}
