import type { Asset } from '../assets/asset';

/** The asset that a payment request names; `ticker` can also be a contract. A request whose id is unknown is never matched by its ticker. */
export function resolveRequestedAsset(
  assetId: string | null,
  assets: readonly Asset[],
  ticker: string | null,
): Asset | null {
  const id = assetId?.trim();
  if (id) {
    return assets.find((asset) => isSameId(asset.id, id)) ?? null;
  }
  const wanted = ticker?.trim();
  if (!wanted) {
    return null;
  }
  return (
    assets.find(({ chain, id }) => isSameId(id, `${chain}:${wanted}`)) ??
    assets.find((asset) => asset.ticker.toLowerCase() === wanted.toLowerCase()) ??
    null
  );
}

function isSameId(a: string, b: string): boolean {
  // Two mints on Solana can differ in case only.
  return b.startsWith('solana:') ? a === b : a.toLowerCase() === b.toLowerCase();
}
