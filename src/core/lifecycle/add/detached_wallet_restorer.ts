import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';
import type { WalletDerivation } from '../../wallet/lifecycle_wallet';
import type { BackedUpWallet } from '../unseen/backed_up_wallet';

export interface DetachedRestoreRequest extends BackedUpWallet {
  readonly walletId: string;
  readonly seedPhrase: string;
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
