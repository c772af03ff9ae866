import type { CoinType } from '#/core/coins/coin_type';
import type { NewAddresses } from '#/core/lifecycle/unseen/unseen_wallets';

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
  readonly addresses: NewAddresses;
}
