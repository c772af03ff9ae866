/*
 * Answers the questions put to the practice bridge: a table maps each path to a function, and most
 * of the work is left to helpers for prices, estimates, coin deposits, contract deposits and
 * payout routes. They share one set of parts, with the orders and the prices in it. Questions
 * about a settlement end here, where an order from either kind of deposit is turned into the same
 * answer.
 */
import { readPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import type { WireFeeEstimateQuestion } from '#/features/swap/data/bridge/bridge_wire';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import type { DeskParts } from '../provider_desk';
import type { SwapOrder } from '../swap_order';
import { SwapRefusal, type SwapRoutes } from '../swap_request';
import type { WireApplicationData, WireBridgeStatus, WireSettlement } from './bridge_answers';
import { depositTokens, payoutTokens } from './bridge_assets';
import { bridgeAddresses } from './bridge_contracts';
import { BridgeEstimates } from './bridge_estimates';
import { type BridgeParts, codeOf } from './bridge_parts';
import { BridgePrices, textOf } from './bridge_prices';
import { CoinDeposits } from './coin_deposits';
import { type ContractChains, ContractDeposits } from './contract_deposits';
import { PayoutRoutes } from './payout_routes';

interface BridgeDeskParts extends DeskParts {
  /** Of its wallet. */
  readonly zanoAddress: string;
  readonly contractChains: ContractChains;
}

const coins = BridgeCoin.values.map(({ symbol }) => symbol);

/** The dollar bridge: tdUSD and ZANO against coins and tokens of other chains. */
export class BridgeDesk {
  /** A test closes what it likes. */
  status: WireBridgeStatus = { open: true, payoutsOpen: true, coinDeposits: coins, coinPayouts: coins };
  readonly prices: BridgePrices;
  readonly contractDeposits: ContractDeposits;
  readonly #parts: BridgeParts;
  readonly #coinDeposits: CoinDeposits;
  readonly routes: SwapRoutes;

  constructor({ contractChains, zanoAddress, ...parts }: BridgeDeskParts) {
    // Comes first, since the shared parts and the estimates are built on these prices.
    this.prices = new BridgePrices(parts.prices);
    // The status goes along as a function, so that a test which replaces it reaches every part at
    // once.
    this.#parts = { ...parts, prices: this.prices, status: () => this.status };
    // One instance for contract deposits and payout routes: a signed quote is known just to the
    // instance that gave it out.
    const estimates = new BridgeEstimates(this.prices);
    this.#coinDeposits = new CoinDeposits(this.#parts);
    this.contractDeposits = new ContractDeposits(this.#parts, estimates, contractChains);
    this.routes = {
      rates: () => this.prices.rates(),
      status: () => this.status,
      'application-data': () => this.#applicationData(),
      'withdrawal-tokens': () => payoutTokens,
      'deposit-tokens': () => depositTokens,
      'fee-estimate': ({ body }) => estimates.answer(body as WireFeeEstimateQuestion),
      'wallet-query-address': ({ body }) => baseAddressOf(body as { readonly address: string }),
      'zano-side-uuid': ({ path }) => this.#settlementOf(path.at(-1) ?? ''),
      ...new PayoutRoutes(this.#parts, estimates, zanoAddress).routes,
      ...this.#coinDeposits.routes,
    };
  }

  async #applicationData(): Promise<WireApplicationData> {
    // Awaited before the addresses are handed out; if it fails, the app gets no answer to act on.
    await this.contractDeposits.look({ isCertain: true });
    return {
      rsaPublicKey: this.contractDeposits.publicKey,
      routerContractV2: bridgeAddresses.ethereumRouter,
      tronDepositRouter: bridgeAddresses.tronRouter,
      usdt0Composer: bridgeAddresses.composer,
    };
  }

  /** Null: the bridge has heard of no such deposit. */
  #settlementOf(uuid: string): WireSettlement | null {
    // A deposit in a contract is an order under its own uuid; a coin's deposit is looked up among
    // the coin deposits.
    const order = this.#parts.orders.get(uuid) ?? this.#coinDeposits.orderOf(uuid);
    return order && this.#describe(order);
  }

  #describe(order: SwapOrder): WireSettlement {
    const { payout, step, terms } = order;
    const { asset } = terms.to;
    // A refunded order can have a payout as well, but that is the money sent back. It is told with
    // no transaction and an amount of zero.
    const isPaid = payout && step !== 'refunded';
    return {
      status: codeOf(order, this.#parts),
      zanoTxid: isPaid ? payout.txId : '',
      asset: asset.ticker === 'ZANO' ? 'ZANO' : 'TDUSD',
      amount: textOf(isPaid ? payout.amount : 0n, asset),
    };
  }
}

/**
 * Gives the plain address within a Zano address. The refusal is returned, not thrown.
 */
function baseAddressOf({ address }: { readonly address: string }) {
  const known = readPracticeAddress(address);
  return known ? { baseAddress: known.address } : new SwapRefusal(`"${address}" is no address on Zano`);
}
