import type { ReactNode } from 'react';

/** What the swap page can be besides. */
export type SwapScreenMode = 'swap' | 'buy' | 'sell';

/** Buying and selling, which the swap page hosts without knowing it. */
export interface SwapRamp {
  /** `tabs` lead back to the swaps and belong below the header. */
  readonly build: (mode: Exclude<SwapScreenMode, 'swap'>, tabs: ReactNode) => ReactNode;
}
