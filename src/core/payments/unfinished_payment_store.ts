import type { AppPreferences } from '../preferences/stored_keys';
import { AppLogger } from '../utils/logger';

/**
 * Remembers how many payments of a wallet are on their way, from before they leave until their sender was told how they
 * ended. What is still there when the wallet opens again was cut short by a lock, a switch or the end of the app.
 */
export class UnfinishedPaymentStore {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** Never fails, as `end`: a full disk is no reason not to pay. */
  begin(walletId: string): Promise<void> {
    return this.#count(walletId, 1);
  }

  end(walletId: string): Promise<void> {
    return this.#count(walletId, -1);
  }

  /** Whether there is one that nobody was told of. The next call says no. */
  take(walletId: string): boolean {
    const key = `payment_under_way_${walletId}` as const;
    const isThere = this.#preferences.containsKey(key);
    if (isThere) {
      void quietly(this.#preferences.remove(key));
    }
    return isThere;
  }

  #count(walletId: string, change: 1 | -1): Promise<void> {
    const key = `payment_under_way_${walletId}` as const;
    const count = (this.#preferences.getInt(key) ?? 0) + change;
    return quietly(count > 0 ? this.#preferences.setInt(key, count) : this.#preferences.remove(key));
  }
}

async function quietly(write: Promise<void>): Promise<void> {
  try {
    await write;
  } catch (error) {
    AppLogger.w(`A payment that is on its way could not be noted: ${error}`);
  }
}
