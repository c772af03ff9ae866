/*
 * Turns the id and ticker of an asset on Zano into a full `Asset`, with name and decimals from the
 * curated list or, for an unlisted ticker, the ticker itself and 12 places.
 */
import { Asset } from '../assets/asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { CuratedSwapAssets } from './curated_swap_assets';

const unknownDecimals = 12;

const curated = (ticker: string) => CuratedSwapAssets.byKey(`${ticker}:ZANO`);

/** For assets on Zano of which only the id and the ticker are known. */
export const SwapAssetCatalog = { decimalsFor, nameFor, assetFor } as const;

function decimalsFor(ticker: string): number {
  return curated(ticker)?.decimals ?? unknownDecimals;
}

function nameFor(ticker: string): string {
  return curated(ticker)?.name ?? ticker;
}

function assetFor(id: string, ticker: string, decimals = decimalsFor(ticker)): Asset {
  // The id alone decides here: for these two, the ticker and decimals passed in are ignored.
  const builtIn = [VerifiedAssets.tdUsd, VerifiedAssets.zano].find((asset) => asset.id === id);
  return builtIn ?? new Asset({ id, ticker, name: nameFor(ticker), decimals, chain: 'zano' });
}
