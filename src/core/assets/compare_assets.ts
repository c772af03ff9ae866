import { dollarTokenAssetId } from '#/config/deployment';
import { CoinType } from '../coins/coin_type';
import type { Asset } from './asset';
import { compareTickers } from './compare_tickers';
import { nativeAsset } from './native_asset';

const coinIds = new Set(CoinType.values.map((coin) => nativeAsset(coin).id));

/** The order of lists whose amounts don't matter: the dollar token, the chain's own coin, the others by their tickers. */
export function compareAssets(a: Asset, b: Asset): number {
  return rankOf(a) - rankOf(b) || compareTickers(a, b);
}

function rankOf({ id }: Asset): number {
  return id === dollarTokenAssetId ? 0 : coinIds.has(id) ? 1 : 2;
}
