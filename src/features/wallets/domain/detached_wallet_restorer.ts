import type { CoinType } from '#/core/coins/coin_type';
import type { WalletDerivation } from '#/core/wallet/lifecycle_wallet';
import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';

export interface DetachedRestoreRequest {
  readonly coin: CoinType;
  readonly walletId: string;
  readonly seedPhrase: string;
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
  readonly derivation: WalletDerivation;
  /** Becomes the app's PIN when there is none. */
  readonly pin: string | null;
}

export class DetachedRestoreDone extends Value<{ readonly walletId: string }> {}

/** The phrase belongs to another wallet than the backup says. Nothing of it was kept. */
export class DetachedRestoreAddressMismatch extends Value {}

export class DetachedRestoreFailed extends Value<{ readonly reason: string }> {}

export type DetachedRestoreOutcome =
  DetachedRestoreDone | DetachedRestoreAddressMismatch | DetachedRestoreFailed;

/** Brings wallets of a backup back without opening them. Works inside `EngineLease.withEngineReleased` only. */
export interface DetachedWalletRestorer {
  restoreDetached(request: DetachedRestoreRequest): Promise<DetachedRestoreOutcome>;
}

export const detachedWalletRestorerToken = token<DetachedWalletRestorer>('DetachedWalletRestorer');
