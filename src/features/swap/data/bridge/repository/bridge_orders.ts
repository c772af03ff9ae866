/*
 * Opens an order in one of three ways, chosen by the kind of swap: a token payout, a coin payout,
 * or a coin deposit. The first two ask the bridge for a route and hand out its integrated Zano
 * address; the third asks for a deposit address of the coin. Refusals and preflight estimates come
 * before the request that opens anything, so that a swap refused by them leaves no order behind.
 * What the bridge answers is then checked before a waiting `ProviderOrder` shows its address to
 * anyone.
 */
import { CoinType } from '#/core/coins/coin_type';
import { classifyZanoAddress, ZanoAddressKind } from '#/core/coins/zano_address';
import { NetworkException, ServerException } from '#/core/error/exceptions';
import type { JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { swapAmountToAtomic } from '../../../domain/amounts/swap_amount';
import { TronPayoutFloor } from '../../../domain/bridge/estimates/tron_payout_floor';
import { ZanoSaleEstimate } from '../../../domain/bridge/estimates/zano_sale_estimate';
import type { TindralDollarBridgeDestination } from '../../../domain/bridge/payout_destinations';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { NewBridgeOrder } from '../../../domain/bridge_swaps';
import { ProviderOrder } from '../../../domain/orders/provider_order';
import { bridgeProviderId, dollarServiceName } from '../../../domain/swap_provider';
import { UnreadableAnswerException } from '../../../domain/unreadable_answer_exception';
import {
  atomicCeil,
  decimalText,
  exactAmountText,
  isPlainDecimal,
  sameDecimalAmount,
  wholeUnits,
} from '../bridge_amounts';
import { affiliate } from '../bridge_exact_estimate';
import { isBridgeRefusal } from '../bridge_server_exception';
import type { WireRouteRequest } from '../bridge_wire';
import { verifyZanoPayee } from '../verify_zano_payee';
import { type CoinAvailability, finestPlaces, noFixedRateFor, noFixedZanoSale } from './bridge_quotes';
import { type BridgeReads, onlyAppException } from './bridge_reads';
import { netOfShare, outputAtomic, wrongWalletText } from './bridge_rows';
import { type BridgeSwap, bridgeSwapOf } from './bridge_swap';
import { closedText, coinEstimate } from './floating_quotes';

/**
 * Both kinds carry a `coin`, which lets them share `#requireOpen` and `#coinPreflight`.
 */
type CoinSwap = Extract<BridgeSwap, { readonly kind: 'coinDeposit' | 'coinPayout' }>;
type Payout = Extract<BridgeSwap, { readonly kind: 'payout' }>;

/**
 * Where a payout goes, in the form that `#openRoute` sends to the bridge. `decimals` is not sent;
 * it limits the places of an exact amount.
 */
interface Account {
  readonly chain: string;
  readonly address: string;
  /** A token's contract, or a coin. */
  readonly asset: string;
  readonly decimals: number;
}

/**
 * The address kinds that carry a payment id within them.
 */
const integrated: readonly ZanoAddressKind[] = [
  ZanoAddressKind.integrated,
  ZanoAddressKind.auditableIntegrated,
  ZanoAddressKind.integratedGateway,
];

/** Opens orders at the bridge. Whoever gets one pays its deposit address; a refusal is the message of a `ServerException`. */
export class BridgeOrders {
  readonly #reads: BridgeReads;
  readonly #isAvailable: CoinAvailability;

  constructor(reads: BridgeReads, isAvailable: CoinAvailability) {
    this.#reads = reads;
    this.#isAvailable = isAvailable;
  }

  /**
   * Besides a pair without any swap, the default refuses the 'deposit' kind, which isn't opened
   * here.
   */
  async createOrder(order: NewBridgeOrder): Promise<ProviderOrder> {
    const { from, to } = order;
    const swap = await bridgeSwapOf(this.#reads, order);
    switch (swap?.kind) {
      case 'coinDeposit':
        return this.#takeCoin(swap, order);
      case 'coinPayout':
        return this.#payCoin(swap, order);
      case 'payout':
        return this.#payToken(swap, order);
      default:
        throw new ServerException(
          `${dollarServiceName} does not support ${from.displayTicker} → ${to.displayTicker}`,
        );
    }
  }

  /**
   * An `amountTo` that isn't null asks for a fixed rate, and a null one for a floating rate. Both
   * refusals of a ZANO sale come first, before the bridge is asked for an estimate or a route.
   */
  async #payToken(swap: Payout, order: NewBridgeOrder): Promise<ProviderOrder> {
    const { amount, amountTo, from, to, withdrawalAddress } = order;
    const { destination } = swap;
    const isZanoSale = TindralDollarBridge.isZanoSale(from);
    if (isZanoSale && destination.chain === 'TRON') {
      throw new ServerException(
        `${dollarServiceName} does not pay a ZANO sale out on Tron yet. Send tdUSD, or pay out on Ethereum.`,
      );
    }
    if (isZanoSale && amountTo !== null) {
      throw new ServerException(noFixedZanoSale);
    }
    const account = {
      chain: destination.chain,
      address: TindralDollarBridge.normalizeAccount(destination, withdrawalAddress),
      asset: destination.address,
      decimals: destination.decimals,
    };
    if (amountTo !== null) {
      if (destination.chain === 'TRON') {
        // Run just for its refusals, such as an amount below the Tron floor. Its estimate is
        // dropped because the customer has already named the exact payout.
        await this.#tronPreflight(swap, order);
      }
      return this.#openExact(order, account, amountTo);
    }
    // For these destinations the output is worked out from the bridge's rates, not from an
    // estimate. The rates are read inside the callback, so after the route has been opened.
    if (!isZanoSale && TindralDollarBridge.isPricedByRates(destination)) {
      return this.#open(order, account, async () => {
        const rates = await this.#reads.rates();
        return netOfShare(rates.receiveAmount(amount, from.decimals, to.decimals));
      });
    }
    // Awaited before `#open`, unlike the rates above: a preflight may refuse here, and then no
    // route must have been opened.
    const expected = await this.#expectedPayout(swap, order, destination);
    return this.#open(order, account, async () => expected);
  }

  async #payCoin(swap: CoinSwap, order: NewBridgeOrder): Promise<ProviderOrder> {
    const { amountTo, from } = order;
    const { coin } = swap;
    if (amountTo !== null && TindralDollarBridge.isZanoSale(from)) {
      throw new ServerException(noFixedRateFor(coin.symbol));
    }
    // The order is paid from the Zano side whatever coin comes out, so it is the Zano wallet that
    // has to be available.
    this.#requireWallet(CoinType.zano, 'Zano');
    const address = order.withdrawalAddress.trim();
    if (!(await coin.isPayoutAddress(address))) {
      throw new ServerException(
        `The bridge cannot pay out to that ${coin.label} address — check it and try again`,
      );
    }
    await this.#requireOpen(swap);
    // Needed for a fixed rate too, since it throws when the amount is blocked. The number it
    // returns is used for a floating rate alone.
    const expected = await this.#coinPreflight(swap, order);
    const account = { chain: coin.chain, address, asset: coin.symbol, decimals: coin.decimals };
    return amountTo === null
      ? this.#open(order, account, async () => expected)
      : this.#openExact(order, account, amountTo);
  }

  /**
   * The reverse of `#payCoin`: the customer sends the coin and gets tdUSD at a Zano address. The
   * wallet that must be available is therefore the coin's, and a fixed rate is refused outright.
   */
  async #takeCoin(swap: CoinSwap, order: NewBridgeOrder): Promise<ProviderOrder> {
    const { coin } = swap;
    const { symbol } = coin;
    if (order.amountTo !== null) {
      throw new ServerException(noFixedRateFor(symbol));
    }
    this.#requireWallet(coin.coinType, coin.label);
    await this.#requireOpen(swap);
    const amountTo = await this.#coinPreflight(swap, order);
    const { client } = this.#reads;
    const payee = { address: order.withdrawalAddress, symbol, Refusal: ServerException };
    // The address returned here, not the one typed in, is sent to the bridge and compared with its
    // answer below.
    const payoutAddress = await verifyZanoPayee(client, payee);
    const answer = await client.createCoinDepositAddress(coin.path, payoutAddress);
    const depositId = coin.depositIdOf(answer);
    const depositAddress = `${answer.address ?? ''}`.trim();
    // The bridge must repeat the payee and the asset and be waiting for a deposit. A missing
    // destination chain passes as Zano, but any other chain doesn't.
    const isMeant =
      answer.zanoAddress === payoutAddress &&
      answer.destinationAsset === 'TDUSD' &&
      (answer.destinationChain ?? 'ZANO') === 'ZANO' &&
      answer.status === 'WAITING';
    // The address is also checked against the deposit id, because coins sent to an address of some
    // other deposit would not be credited to this order. That check runs last, as it needs an id
    // that isn't null.
    if (depositId === null || !isMeant || !(await coin.isDepositFor(depositAddress, depositId))) {
      throw new ServerException(
        `The bridge's ${symbol} deposit address could not be verified, so nothing was sent. Try again.`,
      );
    }
    return waiting({
      id: coin.encodeDepositOrderId(depositId),
      depositAddress,
      amount: order.amount,
      amountTo,
      payoutAddress,
    });
  }

  /**
   * `expected` is a function so that each caller decides when its price is read: a finished
   * preflight is just passed through, while the rates wait until the route is open. Null leaves
   * the order without an expected amount.
   */
  async #open(
    order: NewBridgeOrder,
    account: Account,
    expected: () => Promise<bigint | null>,
  ): Promise<ProviderOrder> {
    const { depositAddress, paymentId } = await this.#openRoute(order, account);
    const amountTo = await expected();
    return waiting({
      id: this.#orderId(paymentId),
      depositAddress,
      amount: order.amount,
      amountTo,
      payoutAddress: account.address,
    });
  }

  /**
   * Here the payout is given and the bridge says what it costs, so the order's `amount` comes from
   * `sourceAmount` and not from what the customer entered.
   */
  async #openExact(order: NewBridgeOrder, account: Account, wanted: bigint): Promise<ProviderOrder> {
    const { from, to } = order;
    // The destination's own decimals, but at most 8: 18 decimals give 8 places, and 6 stay 6.
    const places = Math.min(account.decimals, finestPlaces);
    const destinationAmount = exactAmountText(wanted, to.decimals, places);
    const { answer, depositAddress, paymentId } = await this.#openRoute(order, account, destinationAmount);
    const needed = decimalText(answer.sourceAmount);
    // Rounded up, since a payment that is short by one atomic unit would not cover the exact
    // payout. Text that is no plain decimal becomes 0 and is refused below.
    const amount = isPlainDecimal(needed) ? atomicCeil(needed, from.decimals, 'sourceAmount') : 0n;
    const { quoteExpiresAt: expiresAt } = answer;
    // The price holds if the bridge repeats the same output, names a cost above zero and gives an
    // expiry that still lies ahead. An expiry equal to the present moment is already too late.
    if (
      !sameDecimalAmount(answer.destinationAmount, destinationAmount) ||
      amount <= 0n ||
      typeof expiresAt !== 'number' ||
      expiresAt <= this.#reads.clock.now()
    ) {
      throw new ServerException(
        'The payout route did not confirm the exact amount, so nothing was sent. Try again.',
      );
    }
    return waiting({
      id: this.#orderId(paymentId),
      depositAddress,
      amount,
      // Without the places that the bridge leaves out.
      amountTo: swapAmountToAtomic(destinationAmount, to.decimals, 'destinationAmount'),
      payoutAddress: account.address,
      expiresAt,
    });
  }

  /**
   * Used by both `#open` and `#openExact`. Without a `destinationAmount` the field is left out of
   * the request altogether, which makes it a floating route.
   */
  async #openRoute({ from }: NewBridgeOrder, account: Account, destinationAmount?: string) {
    const request: WireRouteRequest = {
      destinationChain: account.chain,
      destinationAccount: account.address,
      destinationAsset: account.asset,
      sourceAsset: TindralDollarBridge.sourceAssetIdFor(from) ?? '',
      ...(destinationAmount !== undefined && { destinationAmount }),
      ...affiliate,
    };
    const answer = await this.#reads.client.initiateSwapRoute(request);
    const paymentId = requiredText(answer, 'paymentId');
    const depositAddress = requiredText(answer, 'integratedAddress');
    // What comes without its payment id is nobody's for the bridge.
    if (!integrated.includes(classifyZanoAddress(depositAddress))) {
      throw missingIn('integratedAddress');
    }
    return { answer, paymentId, depositAddress };
  }

  /**
   * The time goes into the id along with the payment id, because the later status lookup reads a
   * creation time back from it to find the route's sessions.
   */
  #orderId(paymentId: string): string {
    return TindralDollarBridge.encodeOrderId(paymentId, this.#reads.clock.now());
  }

  #requireWallet(coin: CoinType, label: string): void {
    if (this.#isAvailable(coin) !== 'available') {
      throw new ServerException(wrongWalletText(label));
    }
  }

  async #requireOpen(swap: CoinSwap): Promise<void> {
    const { coin, kind } = swap;
    // The answer has three values. Null means that the bridge could not tell, which stops the
    // order as false does but with a message that invites another try.
    const isOpen = await this.#reads.isCoinOpen(coin, kind === 'coinDeposit', { isAsked: true });
    if (!isOpen) {
      throw new ServerException(
        isOpen === null
          ? `The bridge could not confirm it is taking ${coin.symbol} swaps right now. Try again in a moment.`
          : closedText(swap),
      );
    }
  }

  /**
   * Unlike a token payout, a coin swap is never opened unpriced: no estimate, or one that blocks
   * the amount, throws.
   */
  async #coinPreflight(swap: CoinSwap, order: NewBridgeOrder): Promise<bigint> {
    const { amount, from, to } = order;
    const unpriced = `The bridge could not price this ${swap.coin.symbol} swap right now. Try again in a moment.`;
    // The bridge's own refusal is reworded and keeps its status code. An unreachable bridge gives
    // the general text, and any other error passes through unchanged.
    const answer = await this.#estimate(swap, order).catch((error) => {
      throw isBridgeRefusal(error)
        ? new ServerException(TindralDollarBridge.refusalText(error.message), error.statusCode)
        : unlessUnreachable(error, unpriced);
    });
    const estimate = coinEstimate(swap, order, answer);
    // The limits are compared in whole coins, not in atomic units.
    const coins = wholeUnits(amount, from.decimals);
    if (!estimate || estimate.blocks(coins)) {
      throw new ServerException(estimate?.blockedMessage(coins) ?? unpriced);
    }
    return outputAtomic(estimate, to);
  }

  /** Null: the bridge names none, and the order is opened all the same. */
  async #expectedPayout(
    swap: Payout,
    order: NewBridgeOrder,
    { chain }: TindralDollarBridgeDestination,
  ): Promise<bigint | null> {
    const { from, to } = order;
    if (TindralDollarBridge.isZanoSale(from)) {
      return this.#zanoSalePreflight(swap, order);
    }
    if (chain === 'TRON') {
      return this.#tronPreflight(swap, order);
    }
    // Other token payouts don't depend on the estimate, so its failure costs the order just its
    // expected amount.
    try {
      return outputAtomic(await this.#estimate(swap, order), to);
    } catch (error) {
      AppLogger.w(
        `TindralDollar bridge: no confirm-time estimate for ${from.displayTicker} → ${to.displayTicker}; opening the route unpriced: ${onlyAppException(error)}`,
      );
      return null;
    }
  }

  async #zanoSalePreflight(swap: Payout, order: NewBridgeOrder): Promise<bigint> {
    const { amount, from, to } = order;
    const unpriced = 'The bridge could not price this ZANO sale right now. Try again in a moment.';
    const answer = await this.#estimate(swap, order).catch((error) => {
      // A refusal goes on with the bridge's own words here, without the rewording that coin swaps
      // get.
      throw isBridgeRefusal(error) ? error : unlessUnreachable(error, unpriced);
    });
    const estimate = ZanoSaleEstimate.fromEstimate(answer);
    const zano = wholeUnits(amount, from.decimals);
    if (!estimate || estimate.blocks(zano)) {
      throw new ServerException(estimate?.blockedMessage(zano) ?? unpriced);
    }
    return outputAtomic(estimate, to);
  }

  /**
   * Status 400 is taken as a refusal of this very swap and stops it. With other failures of the
   * bridge, such as a 503, the order goes on without a price.
   */
  async #tronPreflight(swap: Payout, order: NewBridgeOrder): Promise<bigint | null> {
    const { amount, from, to } = order;
    const answer = await this.#estimate(swap, order).catch((error) => {
      if (error instanceof ServerException && error.statusCode === 400) {
        throw error;
      }
      // The call inside the message also does work: for an error that comes from neither the
      // server nor the network it throws, so that such an error doesn't pass as a missing
      // estimate.
      AppLogger.w(`TindralDollar bridge: no estimate for TRON: ${unlessUnreachable(error, 'unreachable')}`);
      return null;
    });
    // Asked even when the answer is null, so an amount can be blocked without any estimate.
    const floor = TronPayoutFloor.fromEstimate(answer);
    if (floor.blocks(amount, from.decimals)) {
      throw new ServerException(floor.blockedMessage);
    }
    return answer && outputAtomic(answer, to);
  }

  #estimate({ words }: BridgeSwap, { amount, from }: NewBridgeOrder): Promise<JsonObject> {
    return this.#reads.estimate(words, amount, from.decimals);
  }
}

/** For a bridge that can't be reached or has trouble. Whatever else went wrong is thrown as it is. */
function unlessUnreachable(error: unknown, text: string): ServerException {
  if (error instanceof ServerException || error instanceof NetworkException) {
    return new ServerException(text);
  }
  throw error;
}

/**
 * Null, a missing field and an empty text all count as missing; a number is accepted and becomes
 * text.
 */
function requiredText(answer: JsonObject, name: string): string {
  const text = `${answer[name] ?? ''}`;
  if (text === '') {
    throw missingIn(name);
  }
  return text;
}

function missingIn(name: string): UnreadableAnswerException {
  return new UnreadableAnswerException(`TindralDollar bridge route is missing "${name}"`);
}

/**
 * The type keeps `provider` and `status` out of `fields`, which are spread last and would
 * otherwise replace them.
 */
function waiting(
  fields: Omit<ConstructorParameters<typeof ProviderOrder>[0], 'provider' | 'status'>,
): ProviderOrder {
  return new ProviderOrder({ provider: bridgeProviderId, status: 'waiting', ...fields });
}
