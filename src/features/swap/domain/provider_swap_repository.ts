import type { Result } from '#/core/error/result';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { token } from '#/toolkit/locator';
import type { ProviderOrder } from './orders/provider_order';
import type { ProviderQuote } from './quotes/provider_quote';
import type { SwapProvider } from './swap_provider';
import type { SwapSides } from './swap_sides';

export interface QuotesOrder extends SwapSides {
  readonly amount: bigint;
  /** "fixed" or "float" */
  readonly rateType: string;
}

export interface ReceiveQuotesOrder extends SwapSides {
  /** What is to arrive. */
  readonly amountTo: bigint;
  readonly rateType: string;
}

export interface NewProviderOrder extends SwapSides {
  /** The provider's id. */
  readonly provider: string;
  readonly amount: bigint;
  /** There when the user said what is to arrive. */
  readonly amountTo?: bigint | null;
  readonly rateType?: string | null;
  readonly withdrawalAddress: string;
  /** The payout's memo. */
  readonly withdrawalExtraId?: string | null;
  readonly refundAddress?: string | null;
}

export interface OrderQuestion extends SwapSides {
  readonly provider: string;
  readonly id: string;
  /** The id of the deposit's transaction: some providers find it only so. */
  readonly depositHash?: string | null;
}

/** Swaps across chains, whoever makes them. */
export interface ProviderSwapRepository {
  getProviders(): Promise<Result<readonly SwapProvider[]>>;
  /** What providers swap beyond the curated assets. */
  getCurrencies(): Promise<Result<readonly SwapAsset[]>>;
  /** The best one first, as `getReceiveQuotes`. */
  getQuotes(order: QuotesOrder): Promise<Result<readonly ProviderQuote[]>>;
  getReceiveQuotes(order: ReceiveQuotesOrder): Promise<Result<readonly ProviderQuote[]>>;
  createOrder(order: NewProviderOrder): Promise<Result<ProviderOrder>>;
  getOrderStatus(question: OrderQuestion): Promise<Result<ProviderOrder>>;
}

export const providerSwapRepositoryToken = token<ProviderSwapRepository>('ProviderSwapRepository');
