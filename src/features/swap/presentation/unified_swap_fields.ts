import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import type { UsdPrices } from '#/core/prices/price_service';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import type { SyncStatus } from '#/core/wallet/sync_status';
import type { SwapQuote } from '../domain/native/swap_quote';
import type { ProviderOrder } from '../domain/orders/provider_order';
import type { ProviderQuote } from '../domain/quotes/provider_quote';

/**
 * - `initial`, `loading`, `loadFailure`: the wallet's address is read.
 * - `form`, `review`: nothing has been ordered yet.
 * - `confirming`: the user has confirmed, and what could refuse the swap is asked.
 * - `creating`: the order is made, or the wallet pays a deposit that makes one.
 * - `depositing`: the wallet pays the order.
 * - `depositFailed`: it has not paid, and `failure` says why.
 * - `monitoring`: the order is followed. `completed`: it has ended, well or not.
 */
export type UnifiedSwapStatus =
  | 'initial'
  | 'loading'
  | 'loadFailure'
  | 'form'
  | 'review'
  | 'confirming'
  | 'creating'
  | 'depositing'
  | 'depositFailed'
  | 'monitoring'
  | 'completed';

/** In what the amount to send is typed. */
export type SwapDenomination = 'crypto' | 'fiat';

/** Which of the two amounts is typed. */
export type SwapAmountSide = 'send' | 'receive';

export type SwapRateType = 'float' | 'fixed';

/** Amounts are in atomic units, those of wallets by asset id. */
export interface SwapFunds {
  readonly coin: CoinType;
  readonly syncStatus: SyncStatus;
  /** Where the wallet is paid. */
  readonly walletAddress: string;
  readonly unlockedBalances: ReadonlyMap<string, bigint>;
  readonly totalBalances: ReadonlyMap<string, bigint>;
  readonly usdPrices: UsdPrices;
  /** What providers swap beyond the curated assets. */
  readonly catalogue: readonly SwapAsset[];
}

/** As typed. Null for a check: nobody has answered, or nobody can. */
export interface SwapInput {
  readonly from: SwapAsset;
  readonly to: SwapAsset;
  readonly amountText: string;
  readonly amountSide: SwapAmountSide;
  readonly amountDenomination: SwapDenomination;
  readonly rateType: SwapRateType;
  readonly destinationAddress: string;
  readonly destinationAddressOk: boolean | null;
  readonly destinationMemo: string;
  readonly refundAddress: string;
  readonly refundAddressOk: boolean | null;
}

export interface SwapQuotes {
  /** A newer answer is on its way: nothing is confirmed by what stands here. */
  readonly quoting: boolean;
  readonly quotes: readonly ProviderQuote[];
  /** What was asked for, on the typed side. */
  readonly quotedAmount: bigint | null;
  readonly selectedProviderId: string | null;
  /** Why there is nothing to confirm. It can be a stranger's text. */
  readonly quoteError: string | null;
  /** Within Zano: what `quotes` has in its one row. */
  readonly nativeQuote: SwapQuote | null;
}

export interface SwapExecution {
  readonly status: UnifiedSwapStatus;
  readonly failure: Failure | null;
  readonly order: ProviderOrder | null;
  /** What the wallet says of its own payment. */
  readonly deposit: PaymentStanding;
  /** The order comes from the history: it was made before this screen was opened. */
  readonly isResumed: boolean;
  /** Nobody has said yet how it stands now: it can be over. */
  readonly isOrderStale: boolean;
  /** On this device. One of a backup may be a stranger's, whose coins it would bring. */
  readonly isMadeHere: boolean;
  /** Of a swap within Zano that is done. */
  readonly nativeTxId: string;
}

export type UnifiedSwapFields = SwapFunds & SwapInput & SwapQuotes & SwapExecution;

export const noQuotes = {
  quotes: [],
  quotedAmount: null,
  selectedProviderId: null,
  quoteError: null,
  nativeQuote: null,
} as const satisfies Partial<SwapQuotes>;

export const noRecipients = {
  destinationAddress: '',
  destinationAddressOk: null,
  destinationMemo: '',
  refundAddress: '',
  refundAddressOk: null,
} as const satisfies Partial<SwapInput>;
