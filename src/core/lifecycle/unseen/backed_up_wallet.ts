import type { CoinType } from '../../coins/coin_type';

/** What a backup says of a wallet, apart from its phrase. */
export interface BackedUpWallet {
  readonly coin: CoinType;
  /** Empty for none. */
  readonly passphrase: string;
  readonly displayName: string;
  readonly nameSetByUser: boolean;
  /** Milliseconds since the epoch. */
  readonly createdAt: number;
  /** The first address, by which a wrong phrase or derivation is told. */
  readonly expectedAddress: string;
  /** For chains that scan from a height. */
  readonly restoreHeight: number | null;
}
