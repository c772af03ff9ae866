import { token } from '#/toolkit/locator';
import type { WalletSecrets } from './wallet_secrets';

/** Where the seed view gets a wallet's secrets from. */
export interface SeedRevealSource {
  /**
   * Empty material when there is nothing to reveal. Throws an `AppException`; the message of a `WalletException` is a
   * sentence for the user.
   */
  fetch(walletId: string): Promise<WalletSecrets>;
}

export const seedRevealSourceToken = token<SeedRevealSource>('SeedRevealSource');
