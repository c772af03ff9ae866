/*
 * Gives the quote's payout as a binding amount if the quote isn't floating and either comes from
 * the bridge or was asked for by the amount to receive.
 */
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { bridgeProviderId } from '../../domain/swap_provider';
import type { SwapAmountSide } from '../unified_swap_fields';

/** What is to arrive exactly, if anything is. */
export function exactAmountTo(quote: ProviderQuote, amountSide: SwapAmountSide): bigint | null {
  const isExact = quote.provider === bridgeProviderId || amountSide === 'receive';
  return !quote.isFloating && isExact ? quote.amountTo : null;
}
