import type { CoinType } from '#/core/coins/coin_type';

/** The ways to an address besides typing it. Null: the user came back without one. */
export interface RecipientTools {
  readonly paste: () => Promise<string | null>;
  readonly scan: () => Promise<string | null>;
  /** From the user's own wallets and contacts of the coin. */
  readonly choose: (coin: CoinType) => Promise<string | null>;
}
