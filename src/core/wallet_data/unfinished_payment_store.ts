import type { AppPreferences } from '../preferences/stored_keys';
import { AppLogger } from '../utils/logger';

/**
 * Remembers that a wallet's payment is on its way, from before it leaves until its sender was told how it ended. What is
 * still there when the wallet opens again was cut short by a lock, a switch or the end of the app.
 */
export class UnfinishedPaymentStore {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** Never fails, as `end`: a full disk is no reason not to pay. */
  begin(walletId: string): Promise<void> {
    return quietly(this.#preferences.setBool(`payment_under_way_${walletId}`, true));
  }

  end(walletId: string): Promise<void> {
    return quietly(this.#preferences.remove(`payment_under_way_${walletId}`));
  }

  /** Whether there is one that nobody was told of. The next call says no. */
  take(walletId: string): boolean {
    const isThere = this.#preferences.getBool(`payment_under_way_${walletId}`) ?? false;
    if (isThere) {
      void this.end(walletId);
    }
    return isThere;
  }
}

async function quietly(write: Promise<void>): Promise<void> {
  try {
    await write;
  } catch (error) {
    AppLogger.w(`A payment that is on its way could not be noted: ${error}`);
  }
}
