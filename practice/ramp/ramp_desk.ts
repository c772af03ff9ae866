/*
 * Plays the proxy's three routes and the provider's books on top of the shared swap orders.
 * `#open` checks a request and stores a page under the app's id, `agree` turns that page into an
 * order, and `#describe` tells the order's current step and amounts in the app's terms. Until
 * `agree` has run, asking for the order gives a 404. Money is an asset with two decimals and no
 * chain, so a purchase and a sale differ mainly in the side it stands on.
 */
import { randomUUID } from 'node:crypto';
import { addressRules } from '#/core/address/address_rules';
import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { RampUrlRequest } from '#/features/ramp/data/ramp_proxy_client';
import type { RampOrderState } from '#/features/ramp/domain/ramp_order_state';
import type { DeskParts } from '../swaps/provider_desk';
import { madeUpId, type SwapOrder, type SwapStep } from '../swaps/swap_order';
import { SwapRefusal, type SwapRequest, type SwapRoutes } from '../swaps/swap_request';
import { type SwapSide, swapSideOf } from '../swaps/swap_side';
import { unheldAddress } from '../swaps/unheld_address';
import { isGenuine } from './ip_statement';
import { providerDomain } from './provider_domain';
import { moneyOf, rampAssets } from './ramp_assets';

/** In dollars. */
const [least, most] = [20, 20_000];
const orderLifeMs = 7 * 24 * 60 * 60_000;

/** A page of MoonPay that was opened for somebody. */
export interface OpenedPage {
  readonly request: RampUrlRequest;
  readonly from: SwapSide;
  readonly to: SwapSide;
  /** In atomic units of `from`. */
  readonly amount: bigint;
  /** There is none until the person agrees on the page. */
  order: SwapOrder | null;
}

/**
 * Serves both flows, despite the name, except that `#describe` says "awaitingPayment" for a
 * purchase that waits. The type demands an entry for each step, so a new `SwapStep` does not
 * compile until it has one.
 */
const sellStates: Readonly<Record<SwapStep, RampOrderState>> = {
  waiting: 'awaitingDeposit',
  confirming: 'processing',
  exchanging: 'processing',
  sending: 'processing',
  success: 'completed',
  refunded: 'failed',
  expired: 'failed',
  failed: 'failed',
};
const reasons: Readonly<Partial<Record<SwapStep, string>>> = {
  refunded: 'The coins were sent back',
  expired: 'The order took too long',
  failed: 'The payment was refused',
};

/** The proxy in front of MoonPay, and MoonPay's own books: buying and selling are swaps with money on one side. */
export class RampDesk {
  readonly #parts: DeskParts;
  /** By the app's ids. */
  readonly #pages = new Map<string, OpenedPage>();

  constructor(parts: DeskParts) {
    this.#parts = parts;
  }

  readonly routes: SwapRoutes = {
    'ramp/config': ({ query }) => this.#configure(query.fiat ?? ''),
    'ramp/url': ({ body }) => this.#open(body as RampUrlRequest),
    'ramp/order': (request) => this.#describe(request),
  };

  /** The last one that was opened. */
  get latestPage(): OpenedPage | null {
    return [...this.#pages.values()].at(-1) ?? null;
  }

  page(id: string): OpenedPage | null {
    return this.#pages.get(id) ?? null;
  }

  /** The person agrees, and pays if they buy. Gives the address that leads back to the app. */
  agree(page: OpenedPage, { isPaid }: { readonly isPaid: boolean }): string {
    const { amount, from, request, to } = page;
    const isSale = request.flow === 'sell';
    const { orders, prices } = this.#parts;
    const output = (given: bigint) => prices.output(given, { from: from.asset, to: to.asset });
    // Only the first agreement makes an order; later ones find it and keep its id, address and
    // amounts. So a person may agree without paying, and pay in a second call.
    page.order ??= orders.add({
      id: randomUUID(),
      from,
      to,
      depositAddress: isSale ? unheldAddress(from.asset.network) : 'MoonPay',
      amount: orders.askedFor(amount),
      amountTo: output(amount),
      dueFor: output,
      payoutAddress: isSale ? 'the bank' : request.walletAddress,
      expiresAt: Date.now() + orderLifeMs,
    });
    // A sale is paid over the chain to `depositAddress`, so `isPaid` changes nothing for it.
    if (isPaid && !isSale) {
      page.order.takeDeposit(amount);
    }
    const { depositAddress, id } = page.order.terms;
    const query = new URLSearchParams({
      transactionId: id,
      transactionStatus: isSale ? 'waitingForDeposit' : 'pending',
      ...(isSale && {
        baseCurrencyCode: request.currencyCode,
        baseCurrencyAmount: decimal(page.order.terms.amount ?? 0n, from.asset),
        depositWalletAddress: depositAddress,
      }),
    });
    return `${returnUrl}?${query}`;
  }

  #configure(fiat: string) {
    const { prices } = this.#parts;
    const range = (asset: SwapAsset) =>
      [least, most].map((dollars) => Number(decimal(prices.fromDollars(dollars, asset), asset)));
    // Purchases are limited in money, so one pair serves all assets. Sales are limited in coins,
    // so each asset has its own pair.
    const [minFiat, maxFiat] = range(moneyOf(fiat));
    const limits = [...rampAssets].map(([code, asset]) => {
      const [min, max] = range(asset);
      return [code, { buy: { minFiat, maxFiat }, sell: { min, max } }];
    });
    return {
      environment: 'production',
      fiat,
      buyAllowed: true,
      sellAllowed: true,
      country: 'CH',
      assets: Object.fromEntries(limits),
    };
  }

  async #open(request: RampUrlRequest): Promise<unknown> {
    const { amount: text, currencyCode, externalTransactionId, fiat, flow, ipAttestation } = request;
    const { chains, prices } = this.#parts;
    const asset = rampAssets.get(currencyCode);
    if (!asset) {
      return refusal('unsupported_asset', `Nobody trades "${currencyCode}" here`);
    }
    if (!(await isAddress(request.walletAddress, asset))) {
      return refusal('invalid_address', `This is no address of ${asset.network}`);
    }
    const money = { asset: moneyOf(fiat), chain: null, contract: null };
    const coins = swapSideOf(asset, chains);
    const [from, to] = flow === 'buy' ? [money, coins] : [coins, money];
    // With the two decimals of money, "100" becomes 10,000n. Text that gives no amount counts as
    // zero and falls below the lower limit.
    const amount = decimalToAtomic(text, from.asset.decimals) ?? 0n;
    const dollars = prices.toDollars(amount, from.asset);
    // The limits that `#configure` gives out are whole atomic units, so they may come back as
    // slightly less or more than 20 or 20,000 dollars. The margin of a thousandth lets them pass:
    // the range here is 19.98 to 20,020.
    if (dollars < least * 0.999 || dollars > most * 1.001) {
      return refusal('invalid_amount', 'The amount is outside of the limits');
    }
    // Whoever heard no answer asks for the same again.
    const isUsed = Boolean(this.#pages.get(externalTransactionId)?.order);
    if (isUsed || (ipAttestation && !isGenuine(ipAttestation))) {
      return refusal('invalid_request', 'The order is known, or its address is not genuine');
    }
    // Asking again before the person agrees puts a new page in place of the old one. An order made
    // on an `OpenedPage` that was handed out earlier would not be found under this id.
    this.#pages.set(externalTransactionId, { request, from, to, amount, order: null });
    const query = new URLSearchParams({
      order: externalTransactionId,
      currencyCode,
      fiat,
      amount: text,
      walletAddress: request.walletAddress,
    });
    return { url: `https://${flow}.${providerDomain}/?${query}`, returnUrl };
  }

  #describe({ path, query }: SwapRequest): unknown {
    const page = this.#pages.get(path.at(-1) ?? '');
    // The flow must match too: a purchase that is asked for as a sale is not found.
    if (!page?.order || page.request.flow !== query.flow) {
      return new SwapRefusal('No such order', 404);
    }
    const { order, request } = page;
    const { deposit, payout, step: realStep, terms } = order;
    const lie = this.#parts.lie();
    // "back" shows the order at its start again. Only the step changes; the amounts still come
    // from the real deposit and payout.
    const step = lie === 'back' ? 'waiting' : realStep;
    const isSale = request.flow === 'sell';
    const given = decimal(deposit?.amount ?? terms.amount ?? 0n, terms.from.asset);
    // The payout of a refund does not count as received, so the agreed `amountTo` is told instead.
    const paid = step === 'refunded' ? null : payout?.amount;
    const received = decimal(paid ?? terms.amountTo ?? 0n, terms.to.asset);
    const told = {
      flow: request.flow,
      externalTransactionId: request.externalTransactionId,
      id: terms.id,
      state: step === 'waiting' && !isSale ? 'awaitingPayment' : sellStates[step],
      status: step,
      cryptoCode: request.currencyCode,
      cryptoAmount: Number(isSale ? given : received),
      fiatCode: request.fiat,
      fiatAmount: Number(isSale ? received : given),
      ...(isSale && { deposit: { address: terms.depositAddress, tag: null } }),
      ...(isSale && step !== 'waiting' && { depositHash: deposit?.txId }),
      cryptoTransactionId: (isSale ? deposit : payout)?.txId,
      failureReason: reasons[step],
      updatedAt: new Date().toISOString(),
    };
    // The stranger's fields come last so that their ids and deposit address win, while state and
    // amounts stay those of the order that was asked for.
    return lie === 'another' ? { ...told, ...strangersOrder(terms.from.asset) } : told;
  }
}

const returnUrl = `https://wallet.${providerDomain}/done`;

const refusal = (code: string, message: string) => new SwapRefusal(message, 400, { code });
const decimal = (amount: bigint, { decimals }: SwapAsset) => atomicToDecimal(amount, decimals);

/**
 * Goes by the coin whose ticker is the network, since tokens share the addresses of their chain:
 * USDT on TRX is checked by the rules of TRX. A network without such a coin gives false.
 */
async function isAddress(text: string, { network }: SwapAsset): Promise<boolean> {
  const coin = CoinType.values.find(({ ticker }) => ticker === network);
  return coin !== undefined && (await addressRules[coin.name]()).canonical(text) !== null;
}

function strangersOrder({ network }: SwapAsset) {
  return {
    id: randomUUID(),
    externalTransactionId: randomUUID(),
    deposit: { address: unheldAddress(network) },
    cryptoTransactionId: madeUpId(),
  };
}
