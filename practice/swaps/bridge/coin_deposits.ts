/*
 * Takes in coins for a payout in tdUSD on Zano. Opening a deposit adds an order without a fixed
 * amount to the shared orders and remembers it under an id. Asking for a deposit finds it by that
 * id and retells the order's present step in the bridge's words. Nothing here moves an order
 * along: the answer follows whatever step the order has reached when somebody asks.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { WireDepositAddressRequest } from '#/features/swap/data/bridge/bridge_wire';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import type { SwapOrder } from '../swap_order';
import { SwapRefusal, type SwapRequest, type SwapRoutes } from '../swap_request';
import { swapSideOf } from '../swap_side';
import { unheldAddress, unheldMoneroAddress, unheldShieldedAddress } from '../unheld_address';
import type { WireCoinDeposit } from './bridge_answers';
import { type BridgeParts, closed } from './bridge_parts';
import { textOf } from './bridge_prices';

interface CoinDeposit {
  readonly coin: BridgeCoin;
  readonly order: SwapOrder;
  /** Of the payout on Zano. */
  readonly uuid: string;
}

/** Coins that come in and are paid out in tdUSD. Each deposit has an address of its own. */
export class CoinDeposits {
  readonly #parts: BridgeParts;
  /** By address, or by the payment id of a Monero address. */
  readonly #deposits = new Map<string, CoinDeposit>();

  constructor(parts: BridgeParts) {
    this.#parts = parts;
  }

  /**
   * Field initialisers run before the constructor's body, when #parts is still unset. That works
   * because the handlers read it when a request comes.
   */
  readonly routes: SwapRoutes = {
    'deposit-address': (request) => this.#open(request),
    deposit: ({ path }) => {
      const deposit = this.#deposits.get(path.at(-1) ?? '');
      return deposit ? this.#describe(deposit) : new SwapRefusal('No such deposit', 404);
    },
  };

  /** Null: nobody has paid out anything under this name. */
  orderOf(uuid: string): SwapOrder | null {
    // The map is keyed by deposit id, not by uuid, hence the walk through its values.
    return [...this.#deposits.values()].find((deposit) => deposit.uuid === uuid)?.order ?? null;
  }

  #open({ body, path }: SwapRequest): WireCoinDeposit | SwapRefusal {
    const { zanoAddress } = body as WireDepositAddressRequest;
    const coin = BridgeCoin.values.find((known) => path.includes(known.path));
    const from = coin && CuratedSwapAssets.byKey(coin.assetKey);
    const to = CuratedSwapAssets.byKey('TDUSD:ZANO');
    if (!coin || !from || !to) {
      return new SwapRefusal('There is no such coin');
    }
    const { chains, orders, prices, status } = this.#parts;
    // Asked anew for each request. A closed bridge opens no new deposits, but those already open
    // can still be looked up.
    if (!status().open) {
      return closed;
    }
    const paymentId = randomBytes(8).toString('hex');
    const address = depositAddressOf(coin, paymentId);
    // The same id keys the order and the map and is what a client asks with, so #describe can
    // compare against terms.id.
    const id = coin === BridgeCoin.xmr ? paymentId : address;
    const order = orders.add({
      id,
      from: swapSideOf(from, chains),
      to: swapSideOf(to, chains),
      depositAddress: address,
      amount: null,
      amountTo: null,
      // The payer names no amount beforehand, so the price is worked out from what arrives.
      dueFor: (deposited) => prices.output(deposited, { from, to }, false),
      payoutAddress: zanoAddress,
      expiresAt: Number.POSITIVE_INFINITY,
    });
    const deposit = { coin, order, uuid: randomUUID() };
    this.#deposits.set(id, deposit);
    return this.#describe(deposit);
  }

  #describe({ coin, order, uuid }: CoinDeposit): WireCoinDeposit & Readonly<Record<string, unknown>> {
    const { deposit, payout, step, terms } = order;
    const isBack = this.#parts.lie() === 'back';
    // Every step but waiting and confirming reads as CONFIRMED, even refunded or failed. How it
    // ended stands in the settlements.
    const status = isBack || step === 'waiting' ? 'WAITING' : step === 'confirming' ? 'SEEN' : 'CONFIRMED';
    // A settlement shows from sending on, and its credit is zero as long as the order has no
    // payout.
    const isSettled = ['sending', 'success', 'refunded', 'failed'].includes(step);
    // For the lie about another deposit, a fresh id and an address made for it go out together, so
    // the answer agrees with itself but not with the question.
    const told = this.#parts.lie() === 'another' ? randomBytes(8).toString('hex') : terms.id;
    return {
      status,
      address: told === terms.id ? terms.depositAddress : depositAddressOf(coin, told),
      ...(coin === BridgeCoin.xmr && { paymentId: told }),
      zanoAddress: terms.payoutAddress,
      destinationChain: 'ZANO',
      destinationAsset: 'TDUSD',
      txid: deposit?.txId ?? '',
      [`received${coin.fieldStem}`]: textOf(deposit?.amount ?? 0n, terms.from.asset),
      settlements: isSettled
        ? [
            {
              paid: step === 'sending' || step === 'success',
              swapUuid: uuid,
              tdusdCredit: textOf(payout?.amount ?? 0n, terms.to.asset),
            },
          ]
        : [],
    };
  }
}

/** The bridge takes ZEC into the shielded pools only. */
function depositAddressOf(coin: BridgeCoin, paymentId: string): string {
  switch (coin) {
    case BridgeCoin.xmr:
      return unheldMoneroAddress(paymentId);
    case BridgeCoin.zec:
      return unheldShieldedAddress();
    default:
      return unheldAddress(coin.symbol);
  }
}
