/*
 * Answers the requests for providers, currencies, quotes, new orders and order status as a set of
 * practice providers would. A new order goes through the same checks and pricing as a quote, then
 * its terms go into the shared `SwapOrders`, while the provider and the deposit memo stay here, by
 * order id. Nothing here moves an order on: each answer is built from the step, deposit and payout
 * that the order has at that moment. A lie changes only what is told, not what is stored.
 */
import { randomBytes } from 'node:crypto';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type {
  WireCreateOrder,
  WireCurrencies,
  WireOrder,
  WireProviders,
  WireQuote,
  WireQuotes,
  WireQuotesQuery,
} from '#/features/swap/data/proxy/swap_proxy_wire';
import type { SwapLie } from './swap_faults';
import { madeUpId, type SwapOrder } from './swap_order';
import type { SwapOrders } from './swap_orders';
import type { SwapPrices, TradedPair } from './swap_prices';
import { type SwapProviderRow, swapProviders } from './swap_providers';
import { SwapRefusal, type SwapRoutes } from './swap_request';
import { type PayingChains, swapSideOf } from './swap_side';
import { unheldAddress } from './unheld_address';

/**
 * A waiting order that reaches this age turns to "expired" at its next advance; a deposit found
 * after that is refunded if possible, not swapped.
 */
const orderLifeMs = 30 * 60_000;

export interface DeskParts {
  readonly chains: PayingChains;
  readonly orders: SwapOrders;
  readonly prices: SwapPrices;
  /** What answers about orders say that isn't so. */
  readonly lie: () => SwapLie | null;
  /** Gets each step of each order as a line. */
  readonly tell: (line: string) => void;
}

interface Priced {
  readonly amount: bigint;
  readonly amountTo: bigint;
}

/** The proxy of the outside providers, and the providers behind it. */
export class ProviderDesk {
  /** A test can make others, or thousands. */
  currencies: WireCurrencies['data'] = currenciesOf(CuratedSwapAssets.all.filter(isTraded));
  /**
   * Kept as given and not copied: `SwapServer.follow` adds chains to the same object later, and
   * the next new order has to see them.
   */
  readonly #parts: DeskParts;
  /** By order. */
  readonly #accepted = new Map<string, Pick<WireOrder, 'provider' | 'depositExtraId'>>();

  constructor(parts: DeskParts) {
    this.#parts = parts;
  }

  /**
   * These handlers exist before the constructor has set `#parts`. That works because they read it
   * only when a request comes, as they do `currencies`, so a list replaced by a test counts at
   * once.
   */
  readonly routes: SwapRoutes = {
    providers: (): WireProviders => ({ providers: swapProviders.map(({ id, name }) => ({ id, name })) }),
    currencies: (): WireCurrencies => ({ data: this.currencies }),
    // A provider that refuses still gets its row, with `ok: false` and the reason.
    quotes: ({ query }): WireQuotes => ({
      quotes: swapProviders.map((provider) => this.#quote(provider, query as unknown as WireQuotesQuery)),
    }),
    create: ({ body }) => this.#create(body as WireCreateOrder),
    // An order asked for under another provider than it was created with gets the same 404 as an
    // unknown id.
    status: ({ query: { id = '', provider } }) => {
      const order = this.#parts.orders.get(id);
      return order && this.#accepted.get(id)?.provider === provider
        ? this.#describe(order)
        : new SwapRefusal('No such order', 404);
    },
  };

  /**
   * The first check that fails names the reason. Only a refusal over the amount carries the
   * limits, since they can't be counted before the pair is known.
   */
  #quote(provider: SwapProviderRow, query: WireQuotesQuery): WireQuote {
    const { etaMinutes, id, name, needsRefundAddress, rateTypes } = provider;
    const row = { provider: id, name, rateType: query.rateType };
    const refusal = (error: string): WireQuote => ({ ...row, ok: false, error });
    const [from, to] = sidesOf(query);
    if (!from || !to || from === to || !isTraded(from) || !isTraded(to)) {
      const { coinFrom, coinTo, networkFrom, networkTo } = query;
      return refusal(`Pair ${coinFrom}/${networkFrom} -> ${coinTo}/${networkTo} is not supported`);
    }
    if (!rateTypes.some((known) => known === query.rateType)) {
      return refusal(`${query.rateType === 'fixed' ? 'Fixed' : 'Floating'} rate is not supported here`);
    }
    // What counts is whether the provider has a fixed rate at all, not which rate is asked for:
    // "practice-steady" takes a receive amount at "float" too.
    if (query.side === 'receive' && !rateTypes.includes('fixed')) {
      return refusal('Receive amount is not supported');
    }
    const priced = this.#price(provider, query, { from, to });
    const { prices } = this.#parts;
    // The limits are dollars turned into the coin given, at present prices: 20 to 20,000 dollars
    // are 2 to 2,000 ZANO at 10 dollars each.
    const [min, max] = [provider.least, provider.most].map((dollars) => prices.fromDollars(dollars, from));
    const limits = { min: decimal(min ?? 0n, from), max: decimal(max ?? 0n, from) };
    // An amount that can't be read ends here too, with the same message. The limits themselves are
    // still allowed.
    if (!priced || priced.amount < (min ?? 0n) || priced.amount > (max ?? 0n)) {
      return { ...refusal('The amount is outside of the limits'), ...limits };
    }
    return {
      ...row,
      ...limits,
      ok: true,
      amountTo: decimal(priced.amountTo, to),
      ...(query.side && { amountFrom: decimal(priced.amount, from) }),
      rate: Number(decimal(priced.amountTo, to)) / Number(decimal(priced.amount, from)),
      etaMinutes,
      requiresRefundAddress: needsRefundAddress,
    };
  }

  /** Null: not an amount. */
  #price(
    { feeBps }: SwapProviderRow,
    { amount: text, side }: Pick<WireQuotesQuery, 'amount' | 'side'>,
    pair: TradedPair,
  ): Priced | null {
    const { prices } = this.#parts;
    // With `side` the text is an amount of the coin received, so it has to be read with that
    // coin's decimals.
    const asked = decimalToAtomic(text, side ? pair.to.decimals : pair.from.decimals);
    // Zero is refused as well, which keeps `#quote` from dividing by zero for its rate.
    if (!asked) {
      return null;
    }
    const trade = { ...pair, feeBps };
    // The side that was asked for stays exact, and the other is worked out. With a fee of 90 basis
    // points, 100 ZANO at 10 dollars give 0.24775 ETH at 4,000, and receiving 0.24775 ETH costs
    // 100 ZANO.
    return side
      ? { amount: prices.input(asked, trade), amountTo: asked }
      : { amount: asked, amountTo: prices.output(asked, trade) };
  }

  #create(wanted: WireCreateOrder): WireOrder | SwapRefusal {
    const { provider: id, refundAddress, withdrawalAddress, withdrawalExtraId } = wanted;
    const provider = swapProviders.find((known) => known.id === id);
    if (!provider) {
      return new SwapRefusal(`There is no provider "${id}"`);
    }
    const quote = this.#quote(provider, wanted);
    const [from, to] = sidesOf(wanted);
    // Priced again because the quote holds decimal texts, and the order needs atomic units.
    const priced = from && to && quote.ok ? this.#price(provider, wanted, { from, to }) : null;
    if (!from || !to || !priced) {
      return new SwapRefusal(quote.error ?? 'Nothing to swap');
    }
    // All refusals come before `orders.add`, so a refused request leaves no order behind.
    if (provider.needsRefundAddress && !refundAddress) {
      return new SwapRefusal('A refund address is required');
    }
    if (withdrawalExtraId && !provider.sendsMemo) {
      return new SwapRefusal('This provider sends no memo');
    }
    const { chains, orders, prices } = this.#parts;
    // Under the fate "asksMore" a quoted 100 becomes 105, while `amountTo` stays as quoted.
    const amount = orders.askedFor(priced.amount);
    // `dueFor` runs when the order is exchanging. At a fixed rate half the deposit earns half of
    // `amountTo`, rounded down; otherwise the prices of that moment decide.
    const order = orders.add({
      id: randomBytes(6).toString('hex'),
      from: swapSideOf(from, chains),
      to: swapSideOf(to, chains),
      depositAddress: unheldAddress(from.network),
      amount,
      amountTo: priced.amountTo,
      // Only a fixed rate holds until the deposit is there.
      dueFor: (deposited) =>
        wanted.rateType === 'fixed'
          ? (priced.amountTo * deposited) / amount
          : prices.output(deposited, { from, to, feeBps: provider.feeBps }),
      payoutAddress: withdrawalAddress,
      refundAddress,
      expiresAt: Date.now() + orderLifeMs,
    });
    const needsMemo = provider.asksForMemo || from.memoRequired;
    const depositExtraId = needsMemo ? `${randomBytes(4).readUInt32BE()}` : '';
    // Has to come before `#describe`, which reads the provider and memo from this map.
    this.#accepted.set(order.terms.id, { provider: id, depositExtraId });
    return this.#describe(order);
  }

  #describe({ deposit, payout, step, terms }: SwapOrder): WireOrder {
    const { amount, amountTo, depositAddress, from, id, payoutAddress, to } = terms;
    const { depositExtraId, provider = '' } = this.#accepted.get(id) ?? {};
    const lie = this.#parts.lie();
    // What really came or went out replaces the agreed amounts. A refund is paid in the coin
    // given, so `amountTo` then stays the agreed one.
    const told: WireOrder = {
      provider,
      id,
      status: lie === 'back' ? 'waiting' : step,
      depositAddress,
      depositExtraId,
      amount: decimal(deposit?.amount ?? amount ?? 0n, from.asset),
      amountTo: decimal((step !== 'refunded' && payout?.amount) || (amountTo ?? 0n), to.asset),
      payoutAddress,
      depositHash: deposit?.txId ?? '',
      payoutHash: payout?.txId ?? '',
      explorerUrl: '',
    };
    return lie === 'another' ? { ...told, ...strangersOrder(from.asset) } : told;
  }
}

/** Providers trade nothing that is wrapped, and leave tdUSD to the bridge. */
function isTraded({ network, ticker }: SwapAsset): boolean {
  // `#quote` checks this again for both sides, so replacing `currencies` doesn't widen what can be
  // swapped.
  return network !== 'ZANO' || ticker === 'ZANO';
}

/**
 * A key that isn't found leaves its side empty, and callers have to check both.
 */
function sidesOf({ coinFrom, coinTo, networkFrom, networkTo }: WireQuotesQuery | WireCreateOrder) {
  return [
    CuratedSwapAssets.byKey(`${coinFrom}:${networkFrom}`),
    CuratedSwapAssets.byKey(`${coinTo}:${networkTo}`),
  ] as const;
}

function currenciesOf(assets: readonly SwapAsset[]): WireCurrencies['data'] {
  // A ticker found on several networks becomes one entry listing them all, named after its first
  // asset.
  return [...new Set(assets.map(({ ticker }) => ticker))].map((code) => {
    const own = assets.filter(({ ticker }) => ticker === code);
    const networks = own.map(({ memoRequired: memoNeeded, network, networkLabel: name }) => ({
      network,
      name,
      memoNeeded,
    }));
    return { code, name: own[0]?.name, networks };
  });
}

/**
 * Amounts and status stay those of the real order, and the address is made for the same network.
 */
function strangersOrder({ network }: SwapAsset) {
  return {
    id: randomBytes(6).toString('hex'),
    depositAddress: unheldAddress(network),
    payoutAddress: '',
    payoutHash: madeUpId(),
  };
}

const decimal = (amount: bigint, { decimals }: SwapAsset) => atomicToDecimal(amount, decimals);
