/**
 * What the proxy of the outside providers is sent and what it answers, in its own words. Amounts are decimal texts in whole
 * units. In answers they may be numbers too, and any field can be missing: readers trust none of these types.
 *
 * GET /desktop/swap/providers, GET /currencies, GET /desktop/swap/quotes, POST /desktop/swap/create and
 * GET /desktop/swap/status
 */
type WireAmount = string | number;

/** Tickers and networks are in capitals. */
interface WirePair {
  readonly coinFrom: string;
  readonly networkFrom: string;
  readonly coinTo: string;
  readonly networkTo: string;
}

/** "receive": `amount` is what is to arrive. Missing: it is what is sent. */
export type WireSide = 'receive';

export interface WireQuotesQuery extends WirePair {
  readonly amount: string;
  readonly rateType: string;
  readonly side?: WireSide;
}

export interface WireCreateOrder extends WirePair {
  readonly provider: string;
  readonly amount: string;
  readonly withdrawalAddress: string;
  readonly rateType: string;
  readonly withdrawalExtraId?: string;
  readonly refundAddress?: string;
  readonly side?: WireSide;
}

export interface WireStatusQuery {
  readonly provider: string;
  readonly id: string;
  readonly depositHash?: string;
}

export interface WireProviders {
  readonly providers: readonly { readonly id: string; readonly name?: string; readonly url?: string }[];
}

export interface WireCurrencies {
  readonly data: readonly {
    readonly code: string;
    readonly name?: string;
    readonly icon?: string;
    readonly networks: readonly {
      readonly network: string;
      readonly name?: string;
      readonly memoNeeded?: boolean;
    }[];
  }[];
}

export interface WireQuote {
  readonly provider: string;
  readonly name?: string;
  readonly ok: boolean;
  readonly amountTo?: WireAmount | null;
  /** What a quote by the amount to receive costs. */
  readonly amountFrom?: WireAmount | null;
  readonly rate?: number;
  readonly rateType?: string;
  /** Of the amount to send, as `max`. */
  readonly min?: WireAmount | null;
  readonly max?: WireAmount | null;
  readonly etaMinutes?: number;
  /** Why it isn't `ok`. */
  readonly error?: string;
  readonly requiresRefundAddress?: boolean;
}

export interface WireQuotes {
  readonly quotes: readonly WireQuote[];
}

/** The answer about an order, new or old. */
export interface WireOrder {
  readonly provider: string;
  readonly id: string;
  /** "waiting", "confirming", "exchanging", "sending", "success", "refunded", "expired" or "failed" */
  readonly status: string;
  readonly depositAddress: string;
  readonly depositExtraId?: string;
  readonly amount?: WireAmount | null;
  readonly amountTo?: WireAmount | null;
  readonly payoutAddress?: string;
  readonly depositHash?: string;
  readonly payoutHash?: string;
  readonly explorerUrl?: string;
}

/** The body of an answer that isn't 200. */
export interface WireRefusal {
  readonly error?: string;
  readonly message?: string;
}
