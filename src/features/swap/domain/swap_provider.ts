/** A service that swaps across chains. */
export interface SwapProvider {
  readonly id: string;
  readonly name: string;
  readonly url: string | null;
}

/** Whoever swaps with our own dollar token is called after it. */
export const dollarServiceName = 'Tindral Dollar';

/** Within Zano, with our own swap server. */
export const nativeProviderId = 'tindraldollar';
export const bridgeProviderId = 'tindraldollar_bridge';
