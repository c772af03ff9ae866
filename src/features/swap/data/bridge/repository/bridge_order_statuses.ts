/*
 * Turns the bridge's answers into a `ProviderOrder` that tells how far an order has come. The
 * order id alone picks the path: a coin sent to a deposit address, a deposit into the bridge's
 * contracts, or else a payout route whose deposit is on Zano. The first two meet in the same
 * settlement lookup by uuid. The third goes from the route's sessions to the latest deposit, and
 * from its hash to the session with the payout. No state is kept here between calls.
 */
import { CoinType } from '#/core/coins/coin_type';
import { ServerException } from '#/core/error/exceptions';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { swapAmountToAtomicOrNull } from '../../../domain/amounts/swap_amount';
import { BridgeCoin, explorerUrlFor } from '../../../domain/bridge/bridge_coin';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import { ProviderOrder } from '../../../domain/orders/provider_order';
import type { OrderQuestion } from '../../../domain/provider_swap_repository';
import { bridgeProviderId } from '../../../domain/swap_provider';
import { wholeUnits } from '../bridge_amounts';
import { type BridgeReads, onlyAppException } from './bridge_reads';
import { hasFailedOnChain } from './deposit_outcome';

/** From 0 on. */
const codes: readonly SwapOrderStatus[] = ['confirming', 'exchanging', 'sending', 'success'];
/**
 * The one negative code that is no failure: `statusOf` tells it as 'sending'.
 */
const sentAgain = -5;

/** Beyond them the bridge has the money. */
const arrived: readonly SwapOrderStatus[] = ['exchanging', 'sending', 'success'];

/**
 * 'CONFIRMED' is the last word about the coin itself, and after it the settlement decides. A word
 * outside this map makes `#coinDeposit` throw rather than guess a status.
 */
const coinStatuses: ReadonlyMap<unknown, SwapOrderStatus> = new Map([
  ['WAITING', 'waiting'],
  ['SEEN', 'confirming'],
  ['CONFIRMED', 'exchanging'],
]);

/**
 * Lower case only, so that a hash in capitals counts as none; the uuid below may have either.
 */
const txHash = /^[0-9a-f]{64}$/;
const uuidShape = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;
/** In which payouts of tokens are told. */
const deliveredDecimals = 6;

/** What became of the bridge's orders. */
export class BridgeOrderStatuses {
  readonly #reads: BridgeReads;
  readonly #openWallet: () => WalletBase | null;

  constructor(reads: BridgeReads, openWallet: () => WalletBase | null) {
    this.#reads = reads;
    this.#openWallet = openWallet;
  }

  /**
   * `#payout` has to come last: it takes whatever the other two don't claim and decodes the id as
   * a route with a creation time.
   */
  getOrderStatus(question: OrderQuestion): Promise<ProviderOrder> {
    const coinDeposit = BridgeCoin.decodeDepositOrderId(question.id);
    if (coinDeposit) {
      return this.#coinDeposit(question, coinDeposit);
    }
    return TindralDollarBridge.isDepositOrderId(question.id)
      ? this.#ownDeposit(question)
      : this.#payout(question);
  }

  /**
   * Paid into the bridge's contracts by a wallet, perhaps by the open one. What the bridge has got did not fail, whatever
   * the wallet's node says: people would deposit again.
   */
  async #ownDeposit({ depositHash, from, id, to }: OrderQuestion): Promise<ProviderOrder> {
    const route = TindralDollarBridge.depositRouteOf(from);
    const txId = depositHash?.trim() ?? '';
    const settlement = () => this.#settlement(id, to, TindralDollarBridge.depositUuidOf(id));
    // The chain is asked only when `from` has a deposit route. If no failure is found there, the
    // bridge's word stands alone.
    if (!route || !(await hasFailedOnChain(this.#openWallet(), route, txId))) {
      return settlement();
    }
    const told = await settlement();
    // A failed transaction decides unless the bridge is at 'exchanging' or later. The flag tells
    // that the failure was seen on the chain.
    return arrived.includes(told.status) ? told : orderOf(id, 'failed', { hasFailedOnChain: true });
  }

  /**
   * Shared by both deposit paths. The amount is read with the decimals of the asset that was
   * settled, which may differ from `to`; the wrong decimals would shift it by powers of ten.
   * Without a known key `to` is used.
   */
  async #settlement(id: string, to: SwapAsset, uuid: string): Promise<ProviderOrder> {
    const answer = await this.#reads.client.fetchDepositSettlement(uuid);
    const settledAssetKey = TindralDollarBridge.settledAssetKeyFor(answer.asset);
    const settled = (settledAssetKey && CuratedSwapAssets.byKey(settledAssetKey)) || to;
    const payoutHash = `${answer.zanoTxid ?? ''}`.trim();
    return orderOf(id, statusOf(answer), {
      amountTo: someAmount(swapAmountToAtomicOrNull(answer.amount, settled.decimals, 'amount')),
      payoutHash,
      explorerUrl: TindralDollarBridge.zanoExplorerUrl(payoutHash),
      settledAssetKey,
    });
  }

  async #coinDeposit(
    { from, id, to }: OrderQuestion,
    { coin, depositId }: { readonly coin: BridgeCoin; readonly depositId: string },
  ): Promise<ProviderOrder> {
    const answer = await this.#reads.client.fetchCoinDeposit(coin.path, depositId);
    const word = `${answer.status ?? ''}`.trim();
    const status = coinStatuses.get(word);
    // The answer must carry the id that was asked for, or another deposit's status could be told
    // as this one's.
    if (!status || coin.depositIdOf(answer) !== depositId) {
      throw new ServerException(`TindralDollar bridge sent an unreadable ${coin.symbol} deposit status`);
    }
    const address = `${answer.address ?? ''}`.trim();
    const txId = `${answer.txid ?? ''}`.trim();
    // What can't be confirmed is left out while the status is still told: an address that doesn't
    // belong to this deposit id and a malformed hash become empty, an unreadable amount becomes
    // null.
    const known = {
      depositAddress: (await coin.isDepositFor(address, depositId)) ? address : '',
      depositHash: txHash.test(txId) ? txId : '',
      amount: readableAmount(answer[`received${coin.fieldStem}`], from),
      payoutAddress: `${answer.zanoAddress ?? ''}`.trim(),
    };
    const settlements: readonly unknown[] = Array.isArray(answer.settlements) ? answer.settlements : [];
    const [settlement] = settlements;
    // Without a settlement the word alone gives the status, so a confirmed deposit is 'exchanging'
    // until one is listed.
    if (word !== 'CONFIRMED' || !isJsonObject(settlement)) {
      return orderOf(id, status, known);
    }
    const uuid = `${settlement.swapUuid ?? ''}`.trim();
    // `paid` has to be the boolean itself; the text 'true' ends the order as 'failed' just as a
    // malformed uuid does.
    if (settlement.paid !== true || !uuidShape.test(uuid)) {
      return orderOf(id, 'failed', known);
    }
    const payout = await this.#settlement(id, to, uuid);
    const { explorerUrl, payoutHash, settledAssetKey } = payout;
    // The coin is confirmed by now, so a payout still at 'waiting' or 'confirming' is told as
    // 'exchanging'. Otherwise the order would seem to go backwards.
    const isEarly = payout.status === 'waiting' || payout.status === 'confirming';
    return orderOf(id, isEarly ? 'exchanging' : payout.status, {
      ...known,
      amountTo:
        payout.amountTo ??
        someAmount(swapAmountToAtomicOrNull(settlement.tdusdCredit, to.decimals, 'tdusdCredit')),
      payoutHash,
      explorerUrl,
      settledAssetKey,
    });
  }

  async #payout({ from, id, to }: OrderQuestion): Promise<ProviderOrder> {
    const { createdMs, routeId } = TindralDollarBridge.decodeOrderId(id);
    const { client } = this.#reads;
    const depositHash = latestDepositIn(await client.fetchRouteSessions(routeId, createdMs));
    if (depositHash === '') {
      return orderOf(id, 'waiting');
    }
    const session = await client.fetchSwapSession(depositHash);
    const payoutHash = TindralDollarBridge.payoutHash(session.counterChainTxId);
    // A session that names no chain is judged by `to`. What is neither Tron nor a coin with a type
    // of its own gets its explorer link on Ethereum.
    const chain = session.destinationChain ?? null;
    const coin = chain === null ? BridgeCoin.forKey(to.key) : BridgeCoin.forChain(`${chain}`);
    const isTron = chain === null ? to.network.toUpperCase() === 'TRX' : chain === 'TRON';
    const paidOn = isTron ? CoinType.tron : (coin?.coinType ?? CoinType.ethereum);
    const amount = rescaled(
      session.depositAmount,
      TindralDollarBridge.depositApiDecimalsFor(from),
      from.decimals,
    );
    const delivered = () => rescaled(session.deliveredAmount, deliveredDecimals, to.decimals);
    // Null if the chain's coin isn't the one ordered, since the number would then be in another
    // asset's units.
    const deliveredCoins = () =>
      coin?.assetKey === to.key ? this.#deliveredCoins(coin, session.deliveredAmount, amount, from) : null;
    return orderOf(id, statusOf(session), {
      amount,
      amountTo: coin ? await deliveredCoins() : delivered(),
      depositHash,
      payoutHash,
      explorerUrl: payoutHash
        ? explorerUrlFor(paidOn, payoutHash)
        : TindralDollarBridge.zanoExplorerUrl(depositHash),
    });
  }

  async #deliveredCoins(
    coin: BridgeCoin,
    delivered: unknown,
    deposit: bigint | null,
    from: SwapAsset,
  ): Promise<bigint | null> {
    // Rescaling by no places just tests for a whole number above zero, before any rates are read.
    if (deposit === null || rescaled(delivered, 0, 0) === null) {
      return null;
    }
    try {
      const rates = await this.#reads.rates();
      const paid = wholeUnits(deposit, from.decimals);
      // A ZANO sale is first converted to its credit; any other deposit counts as its own credit,
      // one to one.
      const credit = TindralDollarBridge.isZanoSale(from) ? rates.zanoSaleCredit(paid) : paid;
      const expected = credit && rates.expectedCoinPayout(coin, credit);
      return expected ? coin.deliveredAtomic(delivered, expected) : null;
    } catch (error) {
      AppLogger.w(`TindralDollar bridge: a payout can't be checked: ${onlyAppException(error)}`);
      return null;
    }
  }
}

/**
 * `fields` are spread first so that they can't replace the provider, id or status.
 */
function orderOf(
  id: string,
  status: SwapOrderStatus,
  fields: Partial<ConstructorParameters<typeof ProviderOrder>[0]> = {},
): ProviderOrder {
  return new ProviderOrder({ ...fields, provider: bridgeProviderId, id, status });
}

/**
 * A status that is missing or no integer reads as 0, hence 'confirming'. A code past the list,
 * such as 4, gives 'waiting'.
 */
function statusOf({ status }: JsonObject): SwapOrderStatus {
  const code = typeof status === 'number' && Number.isInteger(status) ? status : 0;
  if (code < 0) {
    return code === sentAgain ? 'sending' : 'failed';
  }
  return codes[code] ?? 'waiting';
}

/** Empty: nothing has come yet. */
function latestDepositIn({ swapSessions }: JsonObject): string {
  const sessions = Array.isArray(swapSessions) ? swapSessions.filter(isJsonObject) : [];
  const idOf = ({ id }: JsonObject) => (typeof id === 'number' && Number.isInteger(id) ? id : -1);
  // Ids that aren't integers count as -1, and if there are no others the last listed session is
  // taken. For an empty list `Math.max` gives -Infinity, `at(-1)` gives undefined, and the result
  // is empty.
  const newest = Math.max(...sessions.map(idOf));
  const session = newest < 0 ? sessions.at(-1) : sessions.find((one) => idOf(one) === newest);
  return `${session?.depositTxId ?? ''}`;
}

/** A whole number of the bridge in other units. Null: there is none. */
function rescaled(value: unknown, fromDecimals: number, toDecimals: number): bigint | null {
  const text = `${value ?? ''}`.trim();
  if (!/^\d+$/.test(text)) {
    return null;
  }
  // From 6 to 12 decimals 2500000 becomes 2500000000000. From 6 to 2 decimals 1234567 becomes 123,
  // the rest being cut off, while 99 becomes 0 and so null.
  const scale = 10n ** BigInt(Math.abs(fromDecimals - toDecimals));
  return someAmount(toDecimals < fromDecimals ? BigInt(text) / scale : BigInt(text) * scale);
}

function readableAmount(value: unknown, { decimals }: SwapAsset): bigint | null {
  try {
    return someAmount(swapAmountToAtomicOrNull(value, decimals, 'received'));
  } catch (error) {
    AppLogger.d(`TindralDollar bridge: an unreadable amount: ${onlyAppException(error)}`);
    return null;
  }
}

function someAmount(amount: bigint | null): bigint | null {
  return amount !== null && amount > 0n ? amount : null;
}
