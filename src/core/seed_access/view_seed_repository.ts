import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { WalletSecrets } from './wallet_secrets';

export interface ViewSeedRepository {
  /** Whether the person who unlocked the app is still there. Fails with an `AuthFailure`. */
  reauthenticate(pin: string | null, biometric: boolean): Promise<Result<void>>;
  canUseBiometrics(): Promise<boolean>;
  fetchSeed(walletId: string): Promise<Result<WalletSecrets>>;
}

export const viewSeedRepositoryToken = token<ViewSeedRepository>('ViewSeedRepository');
