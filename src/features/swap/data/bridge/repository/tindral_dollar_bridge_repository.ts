/*
 * Builds three collaborators around one bridge client, for quotes, orders and order statuses, and
 * forwards each public call to one of them. The constructor makes a single `BridgeReads` from the
 * client and the clock and hands it to all three, so they reach the bridge through the same
 * object. The class adds no error handling of its own: whatever a collaborator's promise gives or
 * rejects with goes straight to the caller.
 */
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { BridgeDepositAvailability } from '../../../domain/bridge/bridge_deposit_availability';
import type { BridgeSwaps, NewBridgeOrder } from '../../../domain/bridge_swaps';
import type { ProviderOrder } from '../../../domain/orders/provider_order';
import type {
  OrderQuestion,
  QuotesOrder,
  ReceiveQuotesOrder,
} from '../../../domain/provider_swap_repository';
import type { ProviderQuote } from '../../../domain/quotes/provider_quote';
import type { TindralDollarBridgeClient } from '../tindral_dollar_bridge_client';
import { BridgeOrderStatuses } from './bridge_order_statuses';
import { BridgeOrders } from './bridge_orders';
import { BridgeQuotes, type CoinAvailability } from './bridge_quotes';
import { BridgeReads } from './bridge_reads';
import { type EstimateTronDeposit, FloatingQuotes } from './floating_quotes';

interface BridgeWorld {
  readonly clock: DeviceClock;
  readonly estimateTronDeposit: EstimateTronDeposit;
  /** Asked each time: another one may be open by then. */
  readonly openWallet: () => WalletBase | null;
}

/** The dollar bridge, which quotes, opens orders and follows them like any provider. */
export class TindralDollarBridgeRepository implements BridgeSwaps {
  readonly #quotes: BridgeQuotes;
  readonly #orders: BridgeOrders;
  readonly #statuses: BridgeOrderStatuses;

  constructor(client: TindralDollarBridgeClient, { clock, estimateTronDeposit, openWallet }: BridgeWorld) {
    const reads = new BridgeReads(client, clock);
    // Calls `openWallet` anew for each coin it is asked about. Resolving the wallet once here
    // would pin the one, or the null, of construction time. Quotes and orders get this same
    // function, so a coin is judged by one rule in both.
    const isAvailable: CoinAvailability = (coin) => BridgeDepositAvailability.forCoin(coin, openWallet());
    this.#quotes = new BridgeQuotes(reads, new FloatingQuotes(reads, estimateTronDeposit), isAvailable);
    this.#orders = new BridgeOrders(reads, isAvailable);
    this.#statuses = new BridgeOrderStatuses(reads, openWallet);
  }

  getQuotes(order: QuotesOrder): Promise<readonly ProviderQuote[]> {
    return this.#quotes.getQuotes(order);
  }

  getReceiveQuotes(order: ReceiveQuotesOrder): Promise<readonly ProviderQuote[]> {
    return this.#quotes.getReceiveQuotes(order);
  }

  createOrder(order: NewBridgeOrder): Promise<ProviderOrder> {
    return this.#orders.createOrder(order);
  }

  getOrderStatus(question: OrderQuestion): Promise<ProviderOrder> {
    return this.#statuses.getOrderStatus(question);
  }
}
