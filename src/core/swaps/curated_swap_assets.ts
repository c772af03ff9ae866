/*
 * Builds the fixed list of swap assets once, at load, and answers from it which asset a key names
 * and what a wallet's picker shows. Three lists are joined, indexed by key and then used to choose
 * the pinned assets. The order of these constants matters, since `known` reads the index while the
 * pinned lists are being made; the builder functions can stand below because function declarations
 * are hoisted. The lists share the same `SwapAsset` objects, which lets the picker leave out
 * pinned ones by identity.
 */
import type { Asset } from '../assets/asset';
import { logoAssetOf } from '../assets/asset_logo';
import { nativeAsset } from '../assets/native_asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { type CoinName, CoinType } from '../coins/coin_type';
import { SwapAsset } from './swap_asset';

const { bchx, bnbx, btcx, daix, ethx, solx, tdUsd, tonx, zano } = VerifiedAssets;

/**
 * This order is also the order of the pinned assets in a Zano wallet. Keys need the ticker in
 * capitals, while `displayTicker` keeps its usual spelling.
 */
const onZano = [zano, tdUsd, btcx, ethx, bchx, tonx, solx, bnbx, daix].map(
  (asset) =>
    new SwapAsset({
      ticker: asset.ticker.toUpperCase(),
      network: 'ZANO',
      displayTicker: asset.ticker,
      name: asset.name,
      networkLabel: 'Zano',
      decimals: asset.decimals,
      logoAsset: logoAssetOf(asset),
      assetId: asset.id,
      walletAsset: true,
      crossChain: asset === zano || asset === tdUsd,
      category: asset === tdUsd ? 'stable' : null,
    }),
);

const inOtherWallets = [
  coin(CoinType.monero),
  coin(CoinType.bitcoin),
  coin(CoinType.ethereum, 'ETH'),
  stablecoin(VerifiedAssets.usdtOnEthereum, 'Tether', 'ETH', 'ERC20'),
  stablecoin(VerifiedAssets.usdcOnEthereum, 'USD Coin', 'ETH', 'ERC20'),
  coin(CoinType.zcash),
  coin(CoinType.tron, 'TRX'),
  stablecoin(VerifiedAssets.usdtOnTron, 'Tether', 'TRX', 'TRC20'),
  coin(CoinType.bitcoinCash),
  coin(CoinType.solana, 'SOL'),
  stablecoin(VerifiedAssets.usdcOnSolana, 'USD Coin', 'SOL', 'Solana'),
];

/**
 * The spelling given here is the one shown: "cbBTC" is displayed so, but its key is CBBTC:ETH.
 */
const elsewhere = [
  stranger('USDT', 'BSC', 'Tether', { networkLabel: 'BEP20', category: 'stable', logo: 'usdt' }),
  onEthereum('DAI', 'Dai', 'dai', 'stable'),
  onEthereum('WBTC', 'Wrapped Bitcoin', 'wbtc'),
  onEthereum('cbBTC', 'Coinbase Wrapped BTC', 'cbbtc'),
  onEthereum('PAXG', 'Paxos Gold', 'paxg'),
  onEthereum('EIGEN', 'EigenLayer'),
  onEthereum('AUSD', 'Agora Dollar', null, 'stable'),
  onEthereum('EURC', 'Euro Coin', 'eurc', 'stable'),
  onEthereum('RLUSD', 'Ripple USD', null, 'stable'),
  onEthereum('USDe', 'Ethena USDe', 'usde', 'stable'),
  onEthereum('FRAX', 'Frax', 'frax', 'stable'),
  onEthereum('USD0', 'Usual USD', null, 'stable'),
  onEthereum('BOLD', 'Liquity BOLD', null, 'stable'),
  onEthereum('wM', 'M by M0', null, 'stable'),
  onEthereum('USDU', 'USDU', null, 'stable'),
  stranger('BNB', 'BSC', 'BNB', { networkLabel: 'BSC', logo: 'bnb' }),
  stranger('TON', 'TON', 'Toncoin', { networkLabel: 'TON', logo: 'ton', memoRequired: true }),
  stranger('LTC', 'LTC', 'Litecoin'),
  stranger('DOGE', 'DOGE', 'Dogecoin'),
  stranger('XRP', 'XRP', 'XRP', { networkLabel: 'XRP Ledger', memoRequired: true }),
  stranger('ADA', 'ADA', 'Cardano'),
  stranger('DOT', 'DOT', 'Polkadot'),
  stranger('AVAX', 'AVAXC', 'Avalanche', { networkLabel: 'C-Chain' }),
  stranger('MATIC', 'MATIC', 'Polygon'),
  stranger('ATOM', 'ATOM', 'Cosmos', { memoRequired: true }),
  stranger('NEAR', 'NEAR', 'NEAR'),
  stranger('DASH', 'DASH', 'Dash'),
];

/**
 * `new Map` lets the last of two equal keys win, so a duplicate would stay in `all` while lookups
 * reach only the later one.
 */
const all: readonly SwapAsset[] = [...onZano, ...inOtherWallets, ...elsewhere];
const byKey: ReadonlyMap<string, SwapAsset> = new Map(all.map((asset) => [asset.key, asset]));

/**
 * ZANO and TDUSD, the two marked `crossChain` above. The other seven on Zano are offered only in
 * the picker of a Zano wallet.
 */
const offZano = onZano.filter(({ crossChain }) => crossChain);

/** What stands first in the picker of a wallet. */
const pinned: Record<CoinName, readonly SwapAsset[]> = {
  zano: onZano,
  monero: [known('XMR:XMR'), ...offZano],
  bitcoin: [known('BTC:BTC'), ...offZano],
  ethereum: [known('ETH:ETH'), known('USDT:ETH'), known('USDC:ETH'), ...offZano],
  zcash: [known('ZEC:ZEC')],
  tron: [known('TRX:TRX'), known('USDT:TRX'), ...offZano],
  bitcoinCash: [known('BCH:BCH')],
  solana: [known('SOL:SOL'), known('USDC:SOL')],
};

/** The assets that can be swapped without asking anybody first. */
export const CuratedSwapAssets = {
  all,

  // The index holds keys in capitals, so "usdt:eth" is found as well. An unknown key gives null,
  // unlike in `known`.
  byKey: (key: string): SwapAsset | null => byKey.get(key.toUpperCase()) ?? null,

  /** The coin itself. */
  defaultFor: ({ ticker }: CoinType): SwapAsset => known(`${ticker}:${ticker}`),

  /** What any wallet can pay with on Zano, or receive there. */
  moneroPinnedZano: offZano,

  pinnedFor: (coin: CoinType): readonly SwapAsset[] => pinned[coin.name],

  /** What the picker lists below the pinned ones. */
  itemsFor(coin: CoinType): readonly SwapAsset[] {
    // `includes` compares objects, not fields, so pinned lists must hold the very instances of
    // these lists. A Zano wallet pins all of `onZano`, so both of `offZano` drop out there; for
    // Zcash they stay, at the end.
    return [...inOtherWallets, ...elsewhere, ...offZano].filter(
      (asset) => !pinned[coin.name].includes(asset),
    );
  },
} as const;

/**
 * For keys that must exist. The pinned lists call it at load, so a misspelt key there stops the
 * module from loading instead of leaving a gap in a picker. It doesn't change case: the key must
 * be in capitals.
 */
function known(key: string): SwapAsset {
  const asset = byKey.get(key);
  if (!asset) {
    throw new RangeError(key);
  }
  return asset;
}

interface StrangerTraits {
  readonly networkLabel?: string;
  readonly category?: 'stable' | null;
  readonly chipNetwork?: string;
  readonly memoRequired?: boolean;
  /** Null: the app has none. */
  readonly logo?: string | null;
}

/**
 * A chain's own coin has its ticker as network too, which gives keys such as BTC:BTC. `defaultFor`
 * relies on that.
 */
function coin(type: CoinType, chipNetwork: string | null = null): SwapAsset {
  const { decimals, displayName, ticker } = type;
  const name = type === CoinType.tron ? 'Tron' : displayName;
  return new SwapAsset({
    ticker,
    network: ticker,
    name,
    networkLabel: name,
    decimals,
    logoAsset: logoAssetOf(nativeAsset(type)),
    walletAsset: true,
    crossChain: true,
    chipNetwork,
  });
}

/**
 * `network` is the part that goes into the key, `networkLabel` the one that people read: USDT with
 * TRX and TRC20 has the key USDT:TRX.
 */
function stablecoin(asset: Asset, name: string, network: string, networkLabel: string): SwapAsset {
  return new SwapAsset({
    ticker: asset.ticker,
    network,
    name,
    networkLabel,
    decimals: asset.decimals,
    logoAsset: logoAssetOf(asset),
    assetId: asset.id,
    walletAsset: true,
    crossChain: true,
    category: 'stable',
    chipNetwork: network,
  });
}

/** No wallet of ours holds it, so its amounts are only texts of quotes and orders: 18 places are enough for all. */
function stranger(
  displayTicker: string,
  network: string,
  name: string,
  { logo = null, ...traits }: StrangerTraits = {},
): SwapAsset {
  // The traits come last so that they replace the defaults above them: TON gets the label "TON"
  // instead of "Toncoin", while LTC keeps "Litecoin". `logo` is taken out beforehand, as it is a
  // bare file name and not a field of `SwapAsset`; null stays null.
  return new SwapAsset({
    ticker: displayTicker.toUpperCase(),
    network,
    displayTicker,
    name,
    networkLabel: name,
    decimals: 18,
    logoAsset: logo && `/logos/${logo}.svg`,
    chipNetwork: network === 'BSC' ? network : null,
    ...traits,
  });
}

function onEthereum(
  ticker: string,
  name: string,
  logo: string | null = null,
  category: 'stable' | null = null,
): SwapAsset {
  return stranger(ticker, 'ETH', name, { networkLabel: 'ERC20', chipNetwork: 'ETH', category, logo });
}
