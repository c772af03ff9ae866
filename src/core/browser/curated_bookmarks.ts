import { webAppUrls } from '#/config/deployment';
import { FeatureFlags } from '#/config/feature_flags';
import type { CoinName, CoinType } from '../coins/coin_type';
import { BrowserBookmark } from './browser_bookmark';

type Suggestion = readonly [id: string, name: string, url: string, description: string, icon?: string];

const suggestions: Partial<Record<CoinName, readonly Suggestion[]>> = {
  zano: [
    [
      'tindral-dollar',
      'Tindral Dollar',
      webAppUrls.dollarBridge,
      'Private asset swaps on Zano, plus a USDT to tdUSD bridge.',
    ],
    [
      'zebec-card',
      'Zebec Card',
      webAppUrls.zebecCard,
      'Spend ZANO and tdUSD anywhere Mastercard is accepted.',
      'zebec-card',
    ],
    [
      'cardsrelay',
      'CardsRelay',
      webAppUrls.cardsRelay,
      'Top up any phone in 170+ countries with ZANO or tdUSD.',
      'cardsrelay',
    ],
    [
      'zano-trade',
      'Zano Trade',
      'https://trade.zano.org/',
      'Confidential DEX for ZANO and Zano assets, settled on-chain.',
    ],
    [
      'wrapped-zano',
      'Wrapped Zano',
      'https://wrapped.zano.org/',
      'Unwrap wZANO on Ethereum back to native ZANO, 1:1.',
    ],
    [
      'zano-stats',
      'Zano Stats',
      webAppUrls.zanoStats,
      'Network analytics, staking data and market insights.',
    ],
    [
      'zano-explorer',
      'Zano Explorer',
      'https://explorer.zano.org/',
      'Look up blocks, transactions and confidential assets.',
    ],
  ],
  ethereum: [
    [
      'tindral-dollar-eth',
      'Tindral Dollar',
      webAppUrls.dollarBridge,
      'Bridge USDT, USDC or ETH into tdUSD or ZANO, or send tdUSD back out.',
    ],
    [
      'zebec-card-eth',
      'Zebec Card',
      webAppUrls.zebecCard,
      'Spend ETH and stablecoins anywhere Mastercard is accepted.',
      'zebec-card',
    ],
    [
      'uniswap',
      'Uniswap',
      'https://app.uniswap.org/',
      "Swap ETH and ERC-20 tokens on Ethereum's largest DEX.",
    ],
    [
      'cow-swap',
      'CoW Swap',
      'https://swap.cow.fi/',
      'MEV-protected swaps with best-price routing across DEXes.',
      'cow-swap',
    ],
    ['aave', 'Aave', 'https://app.aave.com/', 'Lend and borrow ETH and stablecoins.'],
    [
      'wrapped-zano-eth',
      'Wrapped Zano',
      'https://wrapped.zano.org/',
      'Unwrap wZANO on Ethereum back to native ZANO, 1:1.',
    ],
    ['ens', 'ENS', 'https://app.ens.domains/', 'Register and manage .eth names for your address.'],
    [
      'revoke-cash',
      'Revoke.cash',
      'https://revoke.cash/',
      'Review and revoke token approvals granted to dApps.',
      'revoke-cash',
    ],
    ['etherscan', 'Etherscan', 'https://etherscan.io/', 'Look up transactions, tokens and contracts.'],
  ],
  tron: [
    ['sunswap', 'SunSwap', 'https://sun.io/', "Swap TRX and TRC-20 tokens on TRON's main DEX."],
    ['justlend', 'JustLend', 'https://app.justlend.org/', 'Lend and borrow TRX and stablecoins.'],
    ['tronscan', 'TRONSCAN', 'https://tronscan.org/', 'Look up transactions, tokens and contracts.'],
  ],
  solana: [
    ['jupiter', 'Jupiter', 'https://jup.ag/', 'Swap SOL and Solana tokens at the best rate across DEXes.'],
    ['kamino', 'Kamino', 'https://kamino.com/', 'Lend and borrow SOL and stablecoins.'],
    [
      'solana-explorer',
      'Solana Explorer',
      'https://explorer.solana.com/',
      'Look up transactions, tokens and accounts.',
    ],
  ],
};

const exchanges: ReadonlySet<string> = new Set([
  'tindral-dollar',
  'zano-trade',
  'tindral-dollar-eth',
  'uniswap',
  'cow-swap',
  'sunswap',
  'jupiter',
]);

/** The ids of web apps that may not show where the store's region doesn't allow exchange features. */
export function hiddenCuratedIds(): ReadonlySet<string> {
  return FeatureFlags.enableSwapDApps ? new Set() : exchanges;
}

/** The web apps that the app suggests for a chain. */
export function curatedBookmarksFor(coin: CoinType): readonly BrowserBookmark[] {
  const hidden = hiddenCuratedIds();
  return (suggestions[coin.name] ?? [])
    .filter(([id]) => !hidden.has(id))
    .map(
      ([id, name, url, description, icon]) =>
        new BrowserBookmark({
          id,
          name,
          url,
          description,
          iconAsset: icon ? `assets/icons/dapps/${icon}.png` : null,
          iconUrl: null,
          curated: true,
          createdAt: 0,
        }),
    );
}
