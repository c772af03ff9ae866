import type { Asset } from '../assets/asset';
import { zanoAssetId } from '../assets/zano_asset_id';
import { type CoinListing, coinListingFor, coinListings } from './coin_listing';
import {
  coinGeckoPrice,
  coinGeckoTokenPrice,
  coinPaprikaPrice,
  type PriceSource,
  zanoExplorerPrice,
} from './price_sources';

/** The names of chains at the service that knows tokens by their contract. */
const tokenPlatforms: ReadonlyMap<string | null, string> = new Map([
  ['ethereum', 'ethereum'],
  ['tron', 'tron'],
  ['bnb', 'binance-smart-chain'],
  ['solana', 'solana'],
]);

/** Whom to ask for the asset's price, in this order. */
export function priceSourcesOf({ id, chain, network, contract, ticker }: Asset): readonly PriceSource[] {
  if (id === zanoAssetId) {
    return [zanoExplorerPrice(null), ...listedSources(coinListings.zano)];
  }
  if (id === 'monero:native') {
    return listedSources(coinListings.monero);
  }
  if (chain === 'zano') {
    return [zanoExplorerPrice(id)];
  }
  const platform = tokenPlatforms.get(chain);
  const byContract = platform && contract ? [coinGeckoTokenPrice(platform, contract)] : [];
  // Anyone can give a token the ticker of another: only test tokens, which are worth nothing, go by it.
  const isRealToken = network === 'mainnet' || (network === null && byContract.length > 0);
  return [...byContract, ...(isRealToken ? [] : sourcesByTicker(ticker))];
}

function sourcesByTicker(ticker: string): readonly PriceSource[] {
  const listing = coinListingFor(ticker);
  return listing ? listedSources(listing) : [];
}

function listedSources({ coinGeckoId, coinPaprikaId }: CoinListing): readonly PriceSource[] {
  return [coinGeckoPrice(coinGeckoId), ...(coinPaprikaId === null ? [] : [coinPaprikaPrice(coinPaprikaId)])];
}
