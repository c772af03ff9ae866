import type { Asset } from '#/core/assets/asset';
import { verifiedAssets } from '#/core/assets/verified_assets';

/** The chain has a coin or token of this name that the app knows, and this isn't it. */
export function hasKnownNamesake({ chain, id, ticker }: Asset): boolean {
  const name = nameOf(ticker);
  return verifiedAssets.some(
    (known) => known.chain === chain && known.id !== id && nameOf(known.ticker) === name,
  );
}

/** Wide letters look the same to people. */
function nameOf(ticker: string): string {
  return ticker.normalize('NFKC').toUpperCase().trim();
}
