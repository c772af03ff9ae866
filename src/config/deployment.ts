import type { CoinName } from '#/core/coins/coin_type';

/**
 * Addresses that the app uses when ".env" names no others. Those of our own services are not public yet:
 * a name under ".invalid" never resolves, so nothing is sent to a stranger and the feature behind it
 * reports "not reachable" until a setting names the real one.
 */
export const apiEndpoint = 'https://api.rivevir-ovuvor.invalid';
export const dollarTokenEndpoint = 'https://api.dollar.rivevir-ovuvor.invalid';

/** Has the privacy policy and the terms. */
export const websiteHost = 'rivevir-ovuvor.invalid';

/** Web pay links on this domain and its subdomains are Zano's. */
export const zanoPayLinkDomain = 'pay.zano.rivevir-ovuvor.invalid';

/** The dollar token on the Zano chain. */
export const dollarTokenAssetId = '86143388bd056a8f0bab669f78f14873fac8e2dd8d57898cdb725a2d5e2e4f8f';

/** Who sends swaps to the dollar bridge, and the part of each that it gets for that. */
export const bridgeAffiliate = { id: '5d0c8f1e-6f0a-4b0e-9d52-1c6f0a4be2d7', fee: 0.004 } as const;

/** The contract on Ethereum that tells what an ether is worth in dollars. */
export const etherPriceFeed = '0x5f4eC3Df9cbd43714FE2740f5E3616155c5b8419';

/** A copy of the public token-logo repository: "/blockchains/…" follows. */
export const tokenLogoUrl = 'https://token-logos.invalid';

/** Where dollar prices come from. */
export const zanoExplorerUrl = 'https://zano-explorer.invalid/api';
export const coinGeckoUrl = 'https://api.coingecko.com/api/v3';
export const coinPaprikaUrl = 'https://api.coinpaprika.com/v1';

/** Where the activity of Ethereum wallets is read, unless a nearer server has it. */
export const etherscanUrl = 'https://api.etherscan.io/v2/api';
export const blockscoutUrl = 'https://eth.blockscout.com/api';

/** The same for Tron wallets. A user's key for this service goes to its domain only. */
export const tronGridDomain = 'trongrid.io';
export const tronGridUrl = `https://api.${tronGridDomain}`;

/** Where links to transactions lead; the host is shown to the user. */
export const explorerHosts: Readonly<Record<CoinName, string>> = {
  zano: 'zano-explorer.invalid',
  monero: 'monero-explorer.invalid',
  bitcoin: 'bitcoin-explorer.invalid',
  ethereum: 'ethereum-explorer.invalid',
  zcash: 'zcash-explorer.invalid',
  tron: 'tron-explorer.invalid',
  bitcoinCash: 'bitcoin-cash-explorer.invalid',
  solana: 'solana-explorer.invalid',
};

/** The swap provider whose terms people have to be shown, and who sells coins for money and buys them. */
export const moonPayHost = 'moonpay.invalid';

/** The only hosts whose pages are opened for that: to buy and to sell, each for money and for trying it out. */
export const moonPayPageHosts = [
  'buy.moonpay.invalid',
  'sell.moonpay.invalid',
  'buy-sandbox.moonpay.invalid',
  'sell-sandbox.moonpay.invalid',
] as const;

/** Web apps that the browser suggests, and whose public addresses aren't settled yet. */
export const webAppUrls = {
  dollarBridge: 'https://dollar.rivevir-ovuvor.invalid/',
  zebecCard: 'https://zebec-card.invalid/',
  cardsRelay: 'https://cards-relay.invalid/',
  zanoStats: 'https://zano-stats.invalid/',
} as const;

/** The Zano project's own list of known assets is at "/assets_whitelist.json" there. */
export const zanoApiUrl = 'https://api.zano.org';
