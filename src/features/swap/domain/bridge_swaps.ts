import { token } from '#/toolkit/locator';
import type { ProviderOrder } from './orders/provider_order';
import type { OrderQuestion, QuotesOrder, ReceiveQuotesOrder } from './provider_swap_repository';
import type { ProviderQuote } from './quotes/provider_quote';
import type { SwapSides } from './swap_sides';

export interface NewBridgeOrder extends SwapSides {
  readonly amount: bigint;
  /** There when exactly this is to arrive. */
  readonly amountTo: bigint | null;
  readonly withdrawalAddress: string;
}

/** The dollar bridge, as one of those who swap across chains. Operations throw an `AppException`. */
export interface BridgeSwaps {
  getQuotes(order: QuotesOrder): Promise<readonly ProviderQuote[]>;
  getReceiveQuotes(order: ReceiveQuotesOrder): Promise<readonly ProviderQuote[]>;
  createOrder(order: NewBridgeOrder): Promise<ProviderOrder>;
  getOrderStatus(question: OrderQuestion): Promise<ProviderOrder>;
}

export const bridgeSwapsToken = token<BridgeSwaps>('TindralDollarBridgeRepository');
