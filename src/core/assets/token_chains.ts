/** The chains whose tokens users can add by their address; apart from the specs, which the first screen needn't load. */
export const tokenChains = ['ethereum', 'tron', 'solana'] as const;

export type TokenChain = (typeof tokenChains)[number];

export function tokenIdOf(chain: TokenChain, contract: string): string {
  // Ethereum's mixed case is a checksum only.
  return `${chain}:${chain === 'ethereum' ? contract.toLowerCase() : contract}`;
}
