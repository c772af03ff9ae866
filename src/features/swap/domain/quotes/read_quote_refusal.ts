/** What can be read out of a provider's words. */
export interface QuoteRefusal {
  /** The kind of rate that it doesn't have. */
  readonly rateType: 'fixed' | 'float' | null;
  readonly isOfReceiveAmount: boolean;
  /** It will never make this swap. */
  readonly isOfPair: boolean;
}

/** In a long text the patterns would search for seconds. */
const longestRead = 1_000;

const ofRateType =
  /\b(fixed|float(?:ing)?)[\s-]*rates?\b[^.;]{0,40}?\b(?:not\s+(?:supported|available)|unsupported|unavailable)\b/i;
const ofReceiveAmount = /\b(?:receive[\s-]*amount|reverse)\b[^.;]{0,40}?\b(?:not\s+supported|unsupported)\b/i;
const unavailable = /no ?such|inactive|unavailable|unsupported|not\s+(supported|found|available|active)/i;
const pairOrRoute = [
  /pair/i,
  /\w+\/\w+\s*(->|-->|=>|→)\s*\w+\/\w+/i,
  /\b[A-Z0-9]+(?:\/[A-Z0-9]+|\s*(?:->|-->|=>|→)\s*[A-Z0-9]+)\s+(?:is\s+)?(?:not\s+supported|unsupported)\b/,
];

export function readQuoteRefusal(words: string): QuoteRefusal {
  const text = words.slice(0, longestRead);
  const [, kind] = ofRateType.exec(text) ?? [];
  const isOfReceiveAmount = ofReceiveAmount.test(text);
  const namesPair = unavailable.test(text) && pairOrRoute.some((pattern) => pattern.test(text));
  return {
    rateType: kind === undefined ? null : /^fix/i.test(kind) ? 'fixed' : 'float',
    isOfReceiveAmount,
    isOfPair: kind === undefined && (isOfReceiveAmount || namesPair),
  };
}
