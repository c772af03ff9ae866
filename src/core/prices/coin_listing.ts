/** The names of a coin at the public price services. */
export interface CoinListing {
  readonly coinGeckoId: string;
  readonly coinPaprikaId: string | null;
}

const listings: ReadonlyMap<string, CoinListing> = new Map([
  ['BTC', listing('bitcoin', 'btc-bitcoin')],
  ['ETH', listing('ethereum', 'eth-ethereum')],
  ['WETH', listing('ethereum', 'eth-ethereum')],
  ['USDT', listing('tether', 'usdt-tether')],
  ['USDC', listing('usd-coin', 'usdc-usd-coin')],
  ['DAI', listing('dai', 'dai-dai')],
  ['SOL', listing('solana', 'sol-solana')],
  ['BNB', listing('binancecoin', 'bnb-binance-coin')],
  ['BCH', listing('bitcoin-cash', 'bch-bitcoin-cash')],
  ['TON', listing('the-open-network', null)],
  ['LTC', listing('litecoin', 'ltc-litecoin')],
  ['DOGE', listing('dogecoin', 'doge-dogecoin')],
  ['TRX', listing('tron', 'trx-tron')],
  ['XRP', listing('ripple', 'xrp-xrp')],
  ['ADA', listing('cardano', 'ada-cardano')],
  ['DOT', listing('polkadot', 'dot-polkadot')],
  ['AVAX', listing('avalanche-2', null)],
  ['MATIC', listing('matic-network', null)],
  ['ATOM', listing('cosmos', 'atom-cosmos')],
  ['NEAR', listing('near', 'near-near-protocol')],
  ['DASH', listing('dash', 'dash-dash')],
  ['ZEC', listing('zcash', 'zec-zcash')],
]);

function listing(coinGeckoId: string, coinPaprikaId: string | null): CoinListing {
  return { coinGeckoId, coinPaprikaId };
}

export function coinListingFor(ticker: string): CoinListing | null {
  return listings.get(ticker.toUpperCase()) ?? null;
}
