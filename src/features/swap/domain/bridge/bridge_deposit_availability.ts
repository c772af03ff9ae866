import type { CoinType } from '#/core/coins/coin_type';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';

/** Whether the wallet that has to pay is the open one. */
export type BridgeDepositAvailability = 'available' | 'wrongSession';

export const BridgeDepositAvailability = {
  forCoin: (coin: CoinType, wallet: Pick<WalletBase, 'coin'> | null): BridgeDepositAvailability =>
    wallet?.coin === coin ? 'available' : 'wrongSession',
} as const;
