import type { CoinType } from '#/core/coins/coin_type';
import { Value } from '#/toolkit/value';

export class WalletsRequested extends Value<{ coin: CoinType }> {}

/** Opens the wallet and shows it. */
export class WalletSwitchRequested extends Value<{ walletId: string }> {}

/** Makes the wallet the one that the unlock screen opens, and goes there. */
export class WalletUnlockTargetRequested extends Value<{ walletId: string }> {}

/** A screen that stays where it is when another one comes has followed the state. */
export class WalletNavigationHandled extends Value {}

export class WalletDeleteRequested extends Value<{ walletId: string }> {}

export type WalletsEvent =
  | WalletsRequested
  | WalletSwitchRequested
  | WalletUnlockTargetRequested
  | WalletNavigationHandled
  | WalletDeleteRequested;
