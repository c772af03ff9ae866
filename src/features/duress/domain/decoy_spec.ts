import type { CoinType } from '#/core/coins/coin_type';

/** A decoy wallet to make. */
export interface DecoySpec {
  readonly walletId: string;
  readonly coin: CoinType;
  readonly displayName: string;
  readonly nameSetByUser: boolean;
  /** Milliseconds since the epoch. */
  readonly createdAt: number;
  /** The decoy profile opens with this one. */
  readonly active: boolean;
}

export interface CreatedDecoy {
  readonly spec: DecoySpec;
  /** Null: some chains know it only once the wallet was opened. */
  readonly address: string | null;
}
