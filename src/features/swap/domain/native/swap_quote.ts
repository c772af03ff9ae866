import { Value } from '#/toolkit/value';
import { ProviderQuote } from '../quotes/provider_quote';
import { dollarServiceName, nativeProviderId } from '../swap_provider';
import type { SwapPair } from './swap_pair';

interface SwapQuoteFields {
  readonly pair: SwapPair;
  /** What the wallet gives, of `pair.from`. */
  readonly sendAmount: bigint;
  /** What it gets, of `pair.to`. */
  readonly receiveAmount: bigint;
  /** The swap server's own address on Zano. */
  readonly counterpartyAddress: string;
  /** Milliseconds since the epoch. */
  readonly expiresAt: number;
  readonly offerId: string;
}

/** A firm offer of the swap server. */
export class SwapQuote extends Value<SwapQuoteFields> {
  isExpired(now: number): boolean {
    return now >= this.expiresAt;
  }
}

/** The same as a row among those of providers. */
export function nativeProviderQuote({ receiveAmount }: SwapQuote): ProviderQuote {
  return new ProviderQuote({
    provider: nativeProviderId,
    name: dollarServiceName,
    ok: true,
    amountTo: receiveAmount,
    rateType: 'atomic',
  });
}
