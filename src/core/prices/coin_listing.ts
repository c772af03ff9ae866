/*
 * Ties tickers to the ids that CoinGecko and CoinPaprika use for the same coin. The record by coin
 * name has an entry for each CoinName, and the map by ticker is built from it and then extended
 * with tokens and coins that are listed by ticker alone. coinListingFor reads the map.
 */
import { type CoinName, CoinType } from '../coins/coin_type';

/** The names of a coin at the public price services. */
export interface CoinListing {
  readonly coinGeckoId: string;
  /**
   * Null leaves CoinGecko as the only service to ask by ticker, as for TON.
   */
  readonly coinPaprikaId: string | null;
}

export const coinListings: Record<CoinName, CoinListing> = {
  zano: listing('zano', 'zano-zano'),
  monero: listing('monero', 'xmr-monero'),
  bitcoin: listing('bitcoin', 'btc-bitcoin'),
  ethereum: listing('ethereum', 'eth-ethereum'),
  zcash: listing('zcash', 'zec-zcash'),
  tron: listing('tron', 'trx-tron'),
  bitcoinCash: listing('bitcoin-cash', 'bch-bitcoin-cash'),
  solana: listing('solana', 'sol-solana'),
};

/**
 * A later pair replaces an earlier one with the same ticker. Keys must be in capitals, because
 * coinListingFor raises only the ticker it is given: "ton" finds TON.
 */
const listings: ReadonlyMap<string, CoinListing> = new Map([
  ...CoinType.values.map(({ name, ticker }) => [ticker, coinListings[name]] as const),
  ['WETH', listing('ethereum', 'eth-ethereum')],
  ['USDT', listing('tether', 'usdt-tether')],
  ['USDC', listing('usd-coin', 'usdc-usd-coin')],
  ['DAI', listing('dai', 'dai-dai')],
  ['BNB', listing('binancecoin', 'bnb-binance-coin')],
  ['TON', listing('the-open-network', null)],
  ['LTC', listing('litecoin', 'ltc-litecoin')],
  ['DOGE', listing('dogecoin', 'doge-dogecoin')],
  ['XRP', listing('ripple', 'xrp-xrp')],
  ['ADA', listing('cardano', 'ada-cardano')],
  ['DOT', listing('polkadot', 'dot-polkadot')],
  ['AVAX', listing('avalanche-2', null)],
  ['MATIC', listing('matic-network', null)],
  ['ATOM', listing('cosmos', 'atom-cosmos')],
  ['NEAR', listing('near', 'near-near-protocol')],
  ['DASH', listing('dash', 'dash-dash')],
]);

/**
 * Must stay a function declaration: the tables above call it while the module loads, before this
 * point is reached.
 */
function listing(coinGeckoId: string, coinPaprikaId: string | null): CoinListing {
  return { coinGeckoId, coinPaprikaId };
}

export function coinListingFor(ticker: string): CoinListing | null {
  return listings.get(ticker.toUpperCase()) ?? null;
}
