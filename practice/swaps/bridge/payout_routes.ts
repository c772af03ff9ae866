/*
 * Pays out on other chains what comes in on Zano, in three requests that build on each other. The
 * first opens a route and returns an integrated address with its payment id. The second turns the
 * payment id into the transaction of the deposit, once there is one, and the third turns that
 * transaction into a status and a payout. The orders are shared with the rest of the bridge, so
 * #chains also marks which of them are routes.
 */
import { randomBytes } from 'node:crypto';
import { addressRules } from '#/core/address/address_rules';
import { integratedPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { WireRouteRequest } from '#/features/swap/data/bridge/bridge_wire';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import { TindralDollarBridge } from '#/features/swap/domain/bridge/tindral_dollar_bridge';
import { madeUpId, type SwapOrder } from '../swap_order';
import { SwapRefusal, type SwapRoutes } from '../swap_request';
import { swapSideOf } from '../swap_side';
import type { WireRoute, WireRouteSessions, WireSession } from './bridge_answers';
import { payoutAsset } from './bridge_assets';
import type { BridgeEstimates } from './bridge_estimates';
import { type BridgeParts, closed, codeOf } from './bridge_parts';
import { amountOf, textOf } from './bridge_prices';

/** In which sessions tell what tokens were paid out. */
const deliveredPlaces = 6;

/** Payouts to other chains: each route has an address on Zano, which the payer's coins go to. */
export class PayoutRoutes {
  readonly #parts: BridgeParts;
  readonly #estimates: BridgeEstimates;
  readonly #zanoAddress: string;
  /**
   * The destination chain as the request named it, by payment id.
   */
  readonly #chains = new Map<string, string>();

  constructor(parts: BridgeParts, estimates: BridgeEstimates, zanoAddress: string) {
    this.#parts = parts;
    this.#estimates = estimates;
    this.#zanoAddress = zanoAddress;
  }

  readonly routes: SwapRoutes = {
    'initiate-swap-route': ({ body }) => this.#open(body as WireRouteRequest),
    'swap-route': ({ path }): WireRouteSessions => {
      // An unknown id gets an empty list of sessions, just like a route that nobody has paid yet.
      const { deposit } = this.#parts.orders.get(path.at(-1) ?? '') ?? {};
      const depositTxId = this.#parts.lie() === 'another' ? madeUpId() : deposit?.txId;
      return { swapSessions: depositTxId ? [{ id: 1, depositTxId }] : [] };
    },
    'swap-session': ({ path }) => {
      const txId = path.at(-1);
      // The search goes through all orders of the bridge. Without the look into #chains, a deposit
      // of another kind could be described as a payout route.
      const order = this.#parts.orders.find(({ deposit, terms }) => {
        return deposit?.txId === txId && this.#chains.has(terms.id);
      });
      return order ? this.#describe(order) : new SwapRefusal('No such session', 404);
    },
  };

  async #open(wanted: WireRouteRequest): Promise<WireRoute | SwapRefusal> {
    const { destinationAccount, destinationAmount, destinationAsset, destinationChain, sourceAsset } = wanted;
    const { chains, orders, prices, status } = this.#parts;
    if (!status().open || !status().payoutsOpen) {
      return closed;
    }
    const from = CuratedSwapAssets.moneroPinnedZano.find(
      (asset) => TindralDollarBridge.sourceAssetIdFor(asset) === sourceAsset,
    );
    const to = payoutAsset(destinationChain, destinationAsset);
    // A token is paid to an address of its network, so the rules come from the network's coin: for
    // a token on ETH, those of the coin with the ticker ETH.
    const coin = CoinType.values.find(({ ticker }) => ticker === to?.network);
    if (!from || !to || !coin || !chains.zano) {
      return new SwapRefusal(`There is no route to ${destinationAsset} on ${destinationChain}`);
    }
    const { canonical } = await addressRules[coin.name]();
    if (canonical(destinationAccount) === null) {
      return new SwapRefusal(`"${destinationAccount}" is no address on ${destinationChain}`);
    }
    const pair = { from, to };
    // Null stands for a floating price: the payer named no amount to arrive.
    const exact =
      destinationAmount === undefined
        ? null
        : this.#estimates.priceFor(amountOf(destinationAmount, to), pair);
    if (exact instanceof SwapRefusal) {
      return exact;
    }
    const paymentId = randomBytes(8).toString('hex');
    // All routes share one Zano address. The payment id inside the integrated address tells their
    // deposits apart.
    const integratedAddress = integratedPracticeAddress(this.#zanoAddress, paymentId);
    // What the order asks for can differ from the quoted amount, so both the answer and the check
    // in dueFor use this one.
    const due = exact && orders.askedFor(exact.amount);
    this.#chains.set(paymentId, destinationChain);
    // With 100 due, a deposit of 100 or 120 in time pays exactly the fixed amount; 99, or any sum
    // priced after the quote expires, gets the floating price.
    orders.add({
      id: paymentId,
      from: swapSideOf(from, chains),
      to: swapSideOf(to, chains),
      depositAddress: integratedAddress,
      amount: due,
      amountTo: exact?.amountTo ?? null,
      // A fixed price holds for those who pay all of it in time.
      dueFor: (deposited) =>
        exact && due !== null && deposited >= due && Date.now() < exact.expiresAt
          ? exact.amountTo
          : prices.output(deposited, pair, true),
      payoutAddress: destinationAccount,
      expiresAt: Number.POSITIVE_INFINITY,
    });
    return {
      integratedAddress,
      paymentId,
      ...(exact &&
        due !== null && {
          sourceAmount: textOf(due, from),
          destinationAmount,
          quoteExpiresAt: exact.expiresAt,
        }),
    };
  }

  #describe(order: SwapOrder): WireSession {
    const { deposit, payout, step, terms } = order;
    const { asset } = terms.to;
    // A refund is no payout on the other chain, so its transaction and amount are not told.
    const isTold = payout && step !== 'refunded';
    const places = BridgeCoin.forKey(asset.key) ? asset.decimals : deliveredPlaces;
    // Multiplied before dividing, so that no digits are lost early; the rest is cut off. For a
    // token of 18 decimals told in 6 places, 1.5 tokens become 1500000.
    const delivered = isTold ? (payout.amount * 10n ** BigInt(places)) / 10n ** BigInt(asset.decimals) : 0n;
    return {
      status: codeOf(order, this.#parts),
      counterChainTxId: isTold ? payout.txId : '',
      destinationChain: this.#chains.get(terms.id) ?? '',
      depositAmount: `${deposit?.amount ?? 0n}`,
      deliveredAmount: `${delivered}`,
    };
  }
}
