import type { CoinName } from '../coins/coin_type';
import type { Asset } from './asset';
import { verifiedAssets } from './verified_assets';

/** Those tokens of a chain that the app knows from the start and that have a contract. */
export function builtInTokensOf(chain: CoinName): readonly Asset[] {
  return verifiedAssets.filter((asset) => asset.chain === chain && asset.contract !== null);
}
