/*
 * Looks a mint up among assets by the id `solana:` plus mint.
 */
import type { Asset } from '#/core/assets/asset';

export function tokenFor(mint: string, tokens: readonly Asset[]): Asset | null {
  return tokens.find(({ id }) => id === `solana:${mint}`) ?? null;
}
