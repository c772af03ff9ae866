import { Value } from '#/toolkit/value';
import { type QuoteRefusal, readQuoteRefusal } from './read_quote_refusal';

interface QuoteOrigin {
  /** The provider's id. */
  readonly provider: string;
  readonly name: string;
  /** The provider offers this swap. */
  readonly ok: boolean;
}

/** Amounts are in atomic units of their own side: `amountTo` is what arrives, all others are what is sent. */
interface QuoteTerms {
  readonly amountTo: bigint | null;
  /** There when the user said what is to arrive. */
  readonly amountFrom: bigint | null;
  readonly rate: number | null;
  /** "fixed", "float", or "atomic" within Zano. */
  readonly rateType: string | null;
  readonly min: bigint | null;
  readonly max: bigint | null;
  readonly etaMinutes: number | null;
  /** Why the provider refuses, in its own words, which can have any length. */
  readonly error: string | null;
  readonly requiresRefundAddress: boolean;
  /** The dollar bridge's fee as a part of the amount. */
  readonly bridgeFeeShare: number | null;
  /** What a deposit into the dollar bridge costs on its network. */
  readonly depositFee: bigint | null;
}

export class ProviderQuote extends Value<QuoteOrigin & QuoteTerms> {
  constructor(fields: QuoteOrigin & Partial<QuoteTerms>) {
    super({
      amountTo: null,
      amountFrom: null,
      rate: null,
      rateType: null,
      min: null,
      max: null,
      etaMinutes: null,
      error: null,
      requiresRefundAddress: false,
      bridgeFeeShare: null,
      depositFee: null,
      ...fields,
    });
  }

  /** The wanted provider's usable quote, else the first usable one. */
  static select(provider: string, quotes: readonly ProviderQuote[]): ProviderQuote | null {
    const usable = quotes.filter(({ isUsable }) => isUsable);
    return usable.find((quote) => quote.provider === provider) ?? usable[0] ?? null;
  }

  /** The best one first: the one that brings most or, `byCost`, the one that takes least. Equal ones keep their order. */
  static sorted(quotes: readonly ProviderQuote[], { byCost = false } = {}): ProviderQuote[] {
    const compare = byCost ? compareCosts : comparePayouts;
    return quotes.toSorted((a, b) => Number(b.isUsable) - Number(a.isUsable) || compare(a, b));
  }

  get isUsable(): boolean {
    return this.ok && (this.amountTo ?? 0n) > 0n;
  }

  get isFloating(): boolean {
    return this.rateType?.toLowerCase() === 'float';
  }

  /** The kind of rate that the provider doesn't have. */
  get unsupportedRateType(): 'fixed' | 'float' | null {
    return refusalOf(this)?.rateType ?? null;
  }

  /** The provider only takes the amount to send. */
  get refusesReceiveAmount(): boolean {
    return refusalOf(this)?.isOfReceiveAmount ?? false;
  }

  /** The provider will not make this swap, whatever the amount is. */
  get isPairUnsupported(): boolean {
    const hasLimits = (this.min ?? 0n) > 0n || (this.max ?? 0n) > 0n;
    return !hasLimits && (refusalOf(this)?.isOfPair ?? false);
  }
}

function refusalOf({ error, ok }: ProviderQuote): QuoteRefusal | null {
  return ok ? null : readQuoteRefusal(error ?? '');
}

function comparePayouts(a: ProviderQuote, b: ProviderQuote): number {
  return compare(b.amountTo ?? 0n, a.amountTo ?? 0n);
}

function compareCosts(a: ProviderQuote, b: ProviderQuote): number {
  if (a.amountFrom === null || b.amountFrom === null) {
    return Number(a.amountFrom === null) - Number(b.amountFrom === null);
  }
  return compare(a.amountFrom, b.amountFrom);
}

function compare(a: bigint, b: bigint): number {
  return Number(a > b) - Number(a < b);
}
