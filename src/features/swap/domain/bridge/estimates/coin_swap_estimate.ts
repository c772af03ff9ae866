/** What the bridge would do with an amount. All amounts are in whole units of their asset. */
export interface CoinSwapEstimate {
  /** What arrives. */
  readonly estimatedOutput: number;
  /** Whether the bridge would refuse it. */
  blocks(amountIn: number): boolean;
  /** Why, for an amount that it `blocks`. */
  blockedMessage(amountIn: number): string;
  minAmountIn(amountIn: number): number | null;
  maxAmountIn(amountIn: number): number | null;
}

/** Stays below the bridge's limits, which move until the money is there. */
export const safeShare = 0.97;
