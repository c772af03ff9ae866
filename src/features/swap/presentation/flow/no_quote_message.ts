/*
 * Boils a list of quotes that can't be taken down to one sentence. Causes shared by the whole list
 * come first, and a provider's own words are used only when a single one is left for the pair.
 */
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { readableRefusal } from './quote_error_of';

/** Why none of these quotes can be taken. */
export function noQuoteMessage(quotes: readonly ProviderQuote[]): string {
  if (quotes.length === 0) {
    return SwapFailureMessages.noProvider;
  }
  const ofPair = quotes.filter(({ isPairUnsupported }) => !isPairUnsupported);
  const [first] = ofPair;
  if (!first) {
    return quotes.some(({ refusesReceiveAmount }) => refusesReceiveAmount)
      ? SwapFailureMessages.noReceiveAmount
      : SwapFailureMessages.noQuote;
  }
  if (ofPair.every(({ unsupportedRateType }) => unsupportedRateType !== null)) {
    return first.unsupportedRateType === 'fixed'
      ? SwapFailureMessages.noFixedRate
      : SwapFailureMessages.noFloatingRate;
  }
  // Limits above zero mean the provider does serve the pair, so its error text isn't shown then.
  // An empty refusal falls back to the general sentence.
  const hasLimits = (first.min ?? 0n) > 0n || (first.max ?? 0n) > 0n;
  const words = ofPair.length === 1 && !hasLimits ? readableRefusal(first.error ?? '') : '';
  return words || SwapFailureMessages.noQuote;
}
