import type { CoinName, CoinType } from '#/core/coins/coin_type';
import { zanoAddressPattern } from '#/core/coins/zano_address';
import { ZcashProtocol } from '#/core/money/coin_protocol';

/** What a well-formed receiving address of each coin looks like, from its first character to its last. */
const addressPatterns: Record<CoinName, RegExp> = {
  zano: zanoAddressPattern,
  monero: /^[48][0-9AB][1-9A-HJ-NP-Za-km-z]{93}$/,
  bitcoin: /^(bc1[a-z0-9]{8,87}|[13][1-9A-HJ-NP-Za-km-z]{25,39})$/i,
  ethereum: /^0x[0-9a-fA-F]{40}$/,
  zcash: ZcashProtocol.mainnetAddressPattern,
  tron: /^T[1-9A-HJ-NP-Za-km-z]{33}$/,
  bitcoinCash: /^(bitcoincash:)?[qpzr]([02-9ac-hj-np-z]{41}|[02-9ac-hj-np-z]{60})$/i,
  solana: /^[1-9A-HJ-NP-Za-km-z]{32,44}$/,
};

export const AppConstants = {
  /** The id of a new wallet. Callers raise `createdAt` (milliseconds) until the id is free. */
  walletIdFor: (coin: CoinType, createdAt: number): string => `${coin.name}_${createdAt}`,

  /** The id of a coin's first wallet from the time when a coin had only one. */
  realWalletIdFor: (coin: CoinType): string => `primary_${coin.name}`,

  addressPatterns,
};
