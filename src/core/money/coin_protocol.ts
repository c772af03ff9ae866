import type { CoinName, CoinType } from '../coins/coin_type';

// Amounts are in the chain's atomic unit. `maxFeeReserveAtomic` is kept back when the user sends or swaps all;
// chains that have 0 there estimate the reserve live.

export const ZanoProtocol = {
  /** The fixed network fee of every transfer, swap proposal and burn. */
  feeAtomic: 10_000_000_000n,
} as const;

export const MoneroProtocol = {
  maxFeeReserveAtomic: 1_000_000_000n,
} as const;

export const BitcoinProtocol = {
  maxFeeReserveAtomic: 0n,
} as const;

export const EthereumProtocol = {
  maxFeeReserveAtomic: 0n,
  /** Suggested priority fees never go below it (0.05 gwei). */
  minPriorityFeeWei: 50_000_000n,
} as const;

const zatoshiPerZec = 100_000_000n;

export const ZcashProtocol = {
  maxFeeReserveAtomic: 0n,
  maxSupplyAtomic: 21_000_000n * zatoshiPerZec,
  /** Stands in while there is no live estimate. */
  zip317Fee: 100_000n,
  /** Smaller transparent balances are not offered for shielding. */
  shieldMinimumAtomic: 100_000n,
  /** Transparent, Sapling, unified and TEX addresses. */
  mainnetAddressPattern:
    /^(t[13][1-9A-HJ-NP-Za-km-z]{33}|zs1[a-z0-9]{75}|u1[a-z0-9]{50,}|tex1[a-z0-9]{38,})$/,
} as const;

export const TronProtocol = {
  /** The id of the first block, which test networks don't share. */
  mainnetGenesisId: '00000000000000001ebf88508a03865c71d452e25f4d51194196a1d22b6653dc',
  maxFeeReserveAtomic: 0n,
  /** Bounds of a contract call's fee limit (10 and 100 TRX). */
  feeLimitFloorSun: 10_000_000n,
  feeLimitCapSun: 100_000_000n,
} as const;

export const BitcoinCashProtocol = {
  maxFeeReserveAtomic: 0n,
  /** The smallest output that a send creates. */
  dustAtomic: 546n,
} as const;

export const SolanaProtocol = {
  maxFeeReserveAtomic: 0n,
  suggestedFirstDepositAtomic: 1_000_000n,
  /** Staking keeps back the larger of this and a required minimum with the margin below. */
  stakeReserveAtomic: 1_000_000n,
  stakeReserveOverMinimumAtomic: 100_000n,

  /** The RPC address behind a proxy; empty when there is no proxy. */
  heliusProxyUrlFor(baseUrl: string): string {
    return baseUrl && `${baseUrl.replace(/\/$/, '')}/solana/rpc`;
  },
} as const;

const maxFeeReserves: Record<CoinName, bigint> = {
  zano: ZanoProtocol.feeAtomic,
  monero: MoneroProtocol.maxFeeReserveAtomic,
  bitcoin: BitcoinProtocol.maxFeeReserveAtomic,
  ethereum: EthereumProtocol.maxFeeReserveAtomic,
  zcash: ZcashProtocol.maxFeeReserveAtomic,
  tron: TronProtocol.maxFeeReserveAtomic,
  bitcoinCash: BitcoinCashProtocol.maxFeeReserveAtomic,
  solana: SolanaProtocol.maxFeeReserveAtomic,
};

export const CoinProtocol = {
  maxFeeReserveAtomic: (coin: CoinType): bigint => maxFeeReserves[coin.name],
};
