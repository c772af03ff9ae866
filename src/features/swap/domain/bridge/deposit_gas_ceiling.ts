/** The gas that one deposit into the dollar bridge from Ethereum takes at most. */
export const depositGasCeiling = 400_000n;
