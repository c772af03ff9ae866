import type { CoinName } from '#/core/coins/coin_type';

/** What a chain offers. Features ask this instead of testing for a coin. */
export interface ChainCapabilities {
  /** Its wallets hold several assets. */
  readonly multiAsset: boolean;
  /** The user may add tokens by their contract; those of unknown origin can be hidden as spam. */
  readonly contractTokens: boolean;
  /** Tiny incoming transfers can be hidden. */
  readonly dustFilter: boolean;
  readonly aliases: boolean;
  /** All who hold the phrase of a wallet can read each other's notes on its payments. */
  readonly sharedNotes: boolean;
  readonly dAppBrowser: boolean;
  /** Swaps inside the chain, with our own swap server. */
  readonly nativeSwaps: boolean;
  /** A restore goes on in the background, because it scans the chain. */
  readonly restoreScans: boolean;
  /** A restore asks for a creation date or height, and key material carries one. */
  readonly restoreHeight: boolean;
  readonly onChainComment: boolean;
  readonly shieldedPools: boolean;
  /** Swap providers pay out to an address of its own kind. */
  readonly transparentPayout: boolean;
  /** The network fee that is shown comes from the transfer's own record. */
  readonly separateNetworkFee: boolean;
  /** After a refresh, balances are brought up to the transfers that are known. */
  readonly balanceCatchUp: boolean;
  readonly nativeStaking: boolean;
}

const none: ChainCapabilities = {
  multiAsset: false,
  contractTokens: false,
  dustFilter: false,
  aliases: false,
  sharedNotes: false,
  dAppBrowser: false,
  nativeSwaps: false,
  restoreScans: false,
  restoreHeight: false,
  onChainComment: false,
  shieldedPools: false,
  transparentPayout: false,
  separateNetworkFee: false,
  balanceCatchUp: false,
  nativeStaking: false,
};

const accountChain: ChainCapabilities = {
  ...none,
  multiAsset: true,
  contractTokens: true,
  dustFilter: true,
  dAppBrowser: true,
  separateNetworkFee: true,
  balanceCatchUp: true,
};

/** `chainCapabilities[coin.name].aliases` */
export const chainCapabilities: Record<CoinName, ChainCapabilities> = {
  zano: {
    ...none,
    multiAsset: true,
    dustFilter: true,
    aliases: true,
    sharedNotes: true,
    dAppBrowser: true,
    nativeSwaps: true,
    restoreScans: true,
    onChainComment: true,
  },
  monero: { ...none, restoreScans: true, restoreHeight: true },
  bitcoin: none,
  ethereum: accountChain,
  zcash: {
    ...none,
    restoreScans: true,
    restoreHeight: true,
    onChainComment: true,
    shieldedPools: true,
    transparentPayout: true,
  },
  tron: accountChain,
  bitcoinCash: none,
  solana: { ...accountChain, nativeStaking: true },
};
