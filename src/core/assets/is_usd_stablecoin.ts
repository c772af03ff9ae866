import type { Asset } from './asset';
import { verifiedAssets } from './verified_assets';

const dollarTickers = ['tdUSD', 'DAI', 'DAIX', 'USDC', 'USDT'];
const dollarIds = new Set(
  verifiedAssets.filter(({ ticker }) => dollarTickers.includes(ticker)).map(({ id }) => id),
);

/**
 * Whether one of it is a dollar. Anyone can give a token the ticker of another, so only the assets that the app knows
 * from the start count.
 */
export function isUsdStablecoin({ id }: Pick<Asset, 'id'>): boolean {
  return dollarIds.has(id);
}
