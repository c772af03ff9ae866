/** The chains whose tokens users can add by their address; apart from the specs, which the first screen needn't load. */
export const tokenChains = ['ethereum', 'tron', 'solana'] as const;

export type TokenChain = (typeof tokenChains)[number];
