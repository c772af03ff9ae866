import type { Result } from '#/core/error/result';
import type { BiometricKind } from '#/core/security/biometric_auth';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { token } from '#/toolkit/locator';

/** From a proof of who is there to the open wallet. Every failure has a sentence for the user. */
export interface UnlockRepository {
  /** The PIN says which profile opens. A `NoWalletToOpenFailure` is an unlock too: that profile has no wallet. */
  unlockWithPin(pin: string): Promise<Result<WalletBase>>;
  /** The same without its wallet, for what can be done from the lock screen. */
  enterProfile(pin: string): Promise<Result<void>>;
  /** Opens the profile whose PIN was entered last. */
  unlockWithBiometrics(): Promise<Result<WalletBase>>;
  unlockWithPassword(password: string, walletId: string): Promise<Result<WalletBase>>;
  /** They are switched on for the profile that they would open, and the device can ask for them. */
  canUseBiometrics(): Promise<boolean>;
  biometricKind(): Promise<BiometricKind>;
}

export const unlockRepositoryToken = token<UnlockRepository>('UnlockRepository');
